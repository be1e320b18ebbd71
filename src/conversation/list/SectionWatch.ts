type Watcher = (isNear: boolean, height?: number) => void

/** Tells the sections of a list when they come near the screen, and when they are far from it. */
export class SectionWatch {
  private observer: IntersectionObserver | undefined
  private readonly sections = new Map<number, { element: Element; watcher: Watcher }>()

  start(view: HTMLElement): () => void {
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { target, isIntersecting, boundingClientRect } of entries) {
          const key = Number((target as HTMLElement).dataset.section)
          this.sections.get(key)?.watcher(isIntersecting, boundingClientRect.height)
        }
      },
      { root: view, rootMargin: '150% 0px' },
    )
    this.observer = observer
    for (const { element } of this.sections.values()) observer.observe(element)
    return () => observer.disconnect()
  }

  /** Returns the way to stop. */
  add(key: number, element: Element, watcher: Watcher): () => void {
    this.sections.set(key, { element, watcher })
    this.observer?.observe(element)
    return () => {
      this.sections.delete(key)
      this.observer?.unobserve(element)
    }
  }

  /** Has sections drawn at once, before they are near. */
  draw(keys: readonly number[]): void {
    for (const key of keys) this.sections.get(key)?.watcher(true)
  }
}
