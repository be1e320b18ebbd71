type Watcher = (isNear: boolean, height?: number) => void

/** Tells the parts of a list when they come near the screen, and when they are far from it. */
export class SectionWatch {
  private observer: IntersectionObserver | undefined
  private readonly elements = new Map<number, Element>()
  private readonly watchers = new Map<Element, Watcher>()

  constructor(
    /** In screens, by the longer side: when the phone is turned upright again, what was drawn is to fill it. */
    private readonly near: number,
  ) {}

  start(view: HTMLElement): () => void {
    const distance = this.near * Math.max(screen.width, screen.height)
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
  add(key: number, element: Element, watcher: Watcher): () => void {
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
  draw(keys: readonly number[]): void {
    for (const key of keys) this.watchers.get(this.elements.get(key)!)?.(true)
  }
}
