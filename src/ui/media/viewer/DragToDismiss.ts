import type { VerticalDragHandler } from './PagerGestures'
import type { Point } from './zoomGeometry'

/** The minimum drag distance that closes a page, as a fraction of its size. */
const dismissFraction = 0.15
/** The minimum speed that closes a page, in pixels per millisecond. */
const dismissSpeed = 0.6

/** Lets the user drag a page away. It shrinks and fades on the way, and closes if the drag was long or fast enough. */
export class DragToDismiss implements VerticalDragHandler {
  private page: HTMLElement | null = null
  private offset: Point = { x: 0, y: 0 }

  constructor(
    private readonly onDismiss: () => void,
    readonly acceptsDirection: (offset: Point) => boolean = () => true,
  ) {}

  attach = (page: HTMLElement | null): void => {
    this.page = page
  }

  onMove(offset: Point): void {
    this.offset = offset
    this.page!.style.transition = 'none'
    this.applyTransform()
  }

  onEnd(velocity: Point): void {
    const isFar = this.dragFraction > dismissFraction
    const isFast = Math.hypot(velocity.x, velocity.y) > dismissSpeed
    if (isFar || isFast) {
      this.onDismiss()
      return
    }
    this.offset = { x: 0, y: 0 }
    this.page!.style.transition = ''
    this.applyTransform()
  }

  /** From 0 at the original position to 1 when the page has left the screen. */
  private get dragFraction(): number {
    const { clientWidth, clientHeight } = this.page!
    return Math.min(
      1,
      Math.max(Math.abs(this.offset.x) / clientWidth, Math.abs(this.offset.y) / clientHeight),
    )
  }

  private applyTransform(): void {
    const { x, y } = this.offset
    const { style } = this.page!
    style.transform = x || y ? `translate(${x}px, ${y}px) scale(${1 - this.dragFraction * 0.2})` : ''
    // The opacity of the background and the buttons.
    style.setProperty('--solid', String(1 - this.dragFraction))
  }
}
