const maxZoom = 4

/**
 * Lets two fingers enlarge what scrolls; the spot between them stays there. Styles draw it by two numbers: `--zoom`,
 * with which all lengths have to grow, and `--width`, the width of the scrolling element in pixels.
 */
export class PinchZoom {
  private zoom = 1
  private width = 0
  /** Between the fingers; 0 until both have moved. */
  private fingerDistance = 0
  private readonly abortController = new AbortController()
  private readonly resizeObserver = new ResizeObserver(() => this.handleResize())

  constructor(
    private readonly scroller: HTMLElement,
    /** How wide its content is, in pixels, now that the fingers have let go of it or the phone was turned. */
    private readonly onContentWidthChange: (width: number) => void = () => {},
  ) {
    const { signal } = this.abortController
    scroller.addEventListener('touchmove', (event) => this.handleTouchMove(event), { passive: false, signal })
    for (const end of ['touchend', 'touchcancel'] as const) {
      scroller.addEventListener(end, () => this.handleTouchEnd(), { signal })
    }
    this.resizeObserver.observe(scroller)
    this.handleResize()
  }

  detach = (): void => {
    this.abortController.abort()
    this.resizeObserver.disconnect()
  }

  private handleTouchMove(event: TouchEvent): void {
    const [one, other] = event.touches
    // What has begun as scrolling goes on as scrolling.
    if (!one || !other || !event.cancelable) return
    event.preventDefault()
    const spread = Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY)
    const { left, top } = this.scroller.getBoundingClientRect()
    const x = (one.clientX + other.clientX) / 2 - left
    const y = (one.clientY + other.clientY) / 2 - top
    if (this.fingerDistance) this.zoomBy(spread / this.fingerDistance, x, y)
    this.fingerDistance = spread
  }

  private handleTouchEnd(): void {
    if (this.fingerDistance) this.notifyContentWidth()
    this.fingerDistance = 0
  }

  private zoomBy(by: number, x: number, y: number): void {
    const before = this.zoom
    this.zoom = Math.min(maxZoom, Math.max(1, before * by))
    const growth = this.zoom / before
    const { scrollLeft, scrollTop } = this.scroller
    this.applyStyles()
    this.scroller.scrollTo((scrollLeft + x) * growth - x, (scrollTop + y) * growth - y)
  }

  /** What is read stays in sight, though all above it takes another height. */
  private handleResize(): void {
    const { scrollTop, scrollHeight, clientWidth } = this.scroller
    if (clientWidth === this.width) return
    this.width = clientWidth
    this.applyStyles()
    this.scroller.scrollTop = (scrollTop / scrollHeight) * this.scroller.scrollHeight
    this.notifyContentWidth()
  }

  private notifyContentWidth(): void {
    this.onContentWidthChange(this.width * this.zoom)
  }

  private applyStyles(): void {
    const { style } = this.scroller
    style.setProperty('--zoom', String(this.zoom))
    style.setProperty('--width', String(this.width))
  }
}
