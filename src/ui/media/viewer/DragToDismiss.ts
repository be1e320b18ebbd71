import type { DragHandler } from './PagerGestures'
import type { Point } from './zoomGeometry'

/** How far a page has to be drawn, compared with its own size, to be put away. */
const dismissFraction = 0.15
/** In pixels per millisecond. */
const dismissSpeed = 0.6

/** A page that follows the finger, smaller and fainter the further it goes, and closes when it is let go far or fast. */
export class DragToDismiss implements DragHandler {
  private page: HTMLElement | null = null
  private offset: Point = { x: 0, y: 0 }

  constructor(
    private readonly onDismiss: () => void,
    readonly acceptsDirection: (by: Point) => boolean = () => true,
  ) {}

  attach = (page: HTMLElement | null): void => {
    this.page = page
  }

  onMove(by: Point): void {
    this.offset = by
    this.page!.style.transition = 'none'
    this.applyTransform()
  }

  onEnd(speed: Point): void {
    if (this.dragFraction > dismissFraction || Math.hypot(speed.x, speed.y) > dismissSpeed) {
      this.onDismiss()
      return
    }
    this.offset = { x: 0, y: 0 }
    this.page!.style.transition = ''
    this.applyTransform()
  }

  /** From 0 where it stands to 1 when it has left the screen. */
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
    style.setProperty('--solid', String(1 - this.dragFraction))
  }
}
