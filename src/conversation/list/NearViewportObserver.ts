type NearViewportCallback = (isNear: boolean, height?: number) => void

/** Tells the parts of a list when they come near the screen, and when they are far from it. */
export class NearViewportObserver {
  private observer: IntersectionObserver | undefined
  private readonly elements = new Map<number, Element>()
  private readonly watchers = new Map<Element, NearViewportCallback>()

  constructor(
    /** In screens, by the longer side: when the phone is turned upright again, what was drawn is to fill it. */
    private readonly marginInScreens: number,
  ) {}

  start(view: HTMLElement): () => void {
    const distance = this.marginInScreens * Math.max(screen.width, screen.height)
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting, boundingClientRect } of entries) {
          this.watchers.get(target)?.(isIntersecting, boundingClientRect.height)
        }
      },
      { root: view, rootMargin: `${distance}px 0px` },
    )
    this.observer = observer
    for (const element of this.watchers.keys()) observer.observe(element)
    return () => observer.disconnect()
  }

  /** Returns the way to stop. */
  observe(key: number, element: Element, watcher: NearViewportCallback): () => void {
    this.elements.set(key, element)
    this.watchers.set(element, watcher)
    this.observer?.observe(element)
    return () => {
      this.elements.delete(key)
      this.watchers.delete(element)
      this.observer?.unobserve(element)
    }
  }

  /** Has parts drawn at once, before they are near. */
  renderNow(keys: readonly number[]): void {
    for (const key of keys) this.watchers.get(this.elements.get(key)!)?.(true)
  }
}
