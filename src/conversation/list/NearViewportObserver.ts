/** `height` is missing if `renderNow` is the caller. The element then has to render immediately. */
type NearViewportCallback = (isNear: boolean, height?: number) => void

/** Notifies the parts of a list when they get close to the viewport, and when they are far away again. */
export class NearViewportObserver {
  private observer: IntersectionObserver | undefined
  private readonly elements = new Map<number, Element>()
  private readonly callbacks = new Map<Element, NearViewportCallback>()

  constructor(
    /** In screens, measured by the longer side, so that enough is rendered after the phone is rotated. */
    private readonly marginInScreens: number,
  ) {}

  start(view: HTMLElement): () => void {
    const margin = this.marginInScreens * Math.max(screen.width, screen.height)
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting, boundingClientRect } of entries) {
          this.callbacks.get(target)?.(isIntersecting, boundingClientRect.height)
        }
      },
      { root: view, rootMargin: `${margin}px 0px` },
    )
    this.observer = observer
    for (const element of this.callbacks.keys()) observer.observe(element)
    return () => observer.disconnect()
  }

  /** Returns an unsubscribe function. */
  observe(key: number, element: Element, callback: NearViewportCallback): () => void {
    this.elements.set(key, element)
    this.callbacks.set(element, callback)
    this.observer?.observe(element)
    return () => {
      this.elements.delete(key)
      this.callbacks.delete(element)
      this.observer?.unobserve(element)
    }
  }

  /** Makes parts render immediately, even if they are far from the viewport. */
  renderNow(keys: readonly number[]): void {
    for (const key of keys) this.callbacks.get(this.elements.get(key)!)?.(true)
  }
}
