const greatest = 4

/**
 * Lets two fingers enlarge what scrolls; the spot between them stays there. Styles draw it by two numbers: `--zoom`,
 * with which all lengths have to grow, and `--width`, the width of the scrolling element in pixels.
 */
export class PinchScroll {
  private zoom = 1
  private width = 0
  /** Between the fingers; 0 until both have moved. */
  private spread = 0
  private readonly listening = new AbortController()
  private readonly observer = new ResizeObserver(() => this.turned())

  constructor(
    private readonly scroller: HTMLElement,
    /** How wide its content is, in pixels, now that the fingers have let go of it or the phone was turned. */
    private readonly onSized: (width: number) => void = () => {},
  ) {
    const { signal } = this.listening
    scroller.addEventListener('touchmove', (event) => this.move(event), { passive: false, signal })
    for (const end of ['touchend', 'touchcancel'] as const) {
      scroller.addEventListener(end, () => this.end(), { signal })
    }
    this.observer.observe(scroller)
    this.turned()
  }

  detach = (): void => {
    this.listening.abort()
    this.observer.disconnect()
  }

  private move(event: TouchEvent): void {
    const [one, other] = event.touches
    // What has begun as scrolling goes on as scrolling.
    if (!one || !other || !event.cancelable) return
    event.preventDefault()
    const spread = Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY)
    const { left, top } = this.scroller.getBoundingClientRect()
    const x = (one.clientX + other.clientX) / 2 - left
    const y = (one.clientY + other.clientY) / 2 - top
    if (this.spread) this.enlarge(spread / this.spread, x, y)
    this.spread = spread
  }

  private end(): void {
    if (this.spread) this.tellSize()
    this.spread = 0
  }

  private enlarge(by: number, x: number, y: number): void {
    const before = this.zoom
    this.zoom = Math.min(greatest, Math.max(1, before * by))
    const growth = this.zoom / before
    const { scrollLeft, scrollTop } = this.scroller
    this.draw()
    this.scroller.scrollTo((scrollLeft + x) * growth - x, (scrollTop + y) * growth - y)
  }

  /** What is read stays in sight, though all above it takes another height. */
  private turned(): void {
    const { scrollTop, scrollHeight, clientWidth } = this.scroller
    if (clientWidth === this.width) return
    this.width = clientWidth
    this.draw()
    this.scroller.scrollTop = (scrollTop / scrollHeight) * this.scroller.scrollHeight
    this.tellSize()
  }

  private tellSize(): void {
    this.onSized(this.width * this.zoom)
  }

  private draw(): void {
    const { style } = this.scroller
    style.setProperty('--zoom', String(this.zoom))
    style.setProperty('--width', String(this.width))
  }
}
