const maxZoom = 4

/**
 * Adds pinch zoom to a scrolling document, such as a PDF. `PagerGestures` zooms photos. Sets two custom properties for
 * the document's styles: `--zoom`, by which all lengths have to be multiplied, and `--width`, its width in pixels.
 */
export class DocumentZoom {
  private zoom = 1
  private width = 0
  /** 0 until two fingers have moved. */
  private fingerDistance = 0
  private readonly abortController = new AbortController()
  private readonly resizeObserver = new ResizeObserver(() => this.handleResize())

  constructor(
    private readonly scroller: HTMLElement,
    /** Called with the width of the zoomed content in pixels, after each pinch and each resize. */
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
    const [first, second] = event.touches
    // Browsers don't let a gesture be cancelled that has started as scrolling.
    if (!first || !second || !event.cancelable) return
    event.preventDefault()
    const distance = Math.hypot(first.clientX - second.clientX, first.clientY - second.clientY)
    const { left, top } = this.scroller.getBoundingClientRect()
    const x = (first.clientX + second.clientX) / 2 - left
    const y = (first.clientY + second.clientY) / 2 - top
    if (this.fingerDistance) this.zoomBy(distance / this.fingerDistance, x, y)
    this.fingerDistance = distance
  }

  private handleTouchEnd(): void {
    if (this.fingerDistance) this.notifyContentWidth()
    this.fingerDistance = 0
  }

  private zoomBy(factor: number, x: number, y: number): void {
    const previousZoom = this.zoom
    this.zoom = Math.min(maxZoom, Math.max(1, previousZoom * factor))
    const growth = this.zoom / previousZoom
    const { scrollLeft, scrollTop } = this.scroller
    this.applyStyles()
    this.scroller.scrollTo((scrollLeft + x) * growth - x, (scrollTop + y) * growth - y)
  }

  /** Keeps the relative scroll position, because the height of the content changes with its width. */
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
