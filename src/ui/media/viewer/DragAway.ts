import type { Drag } from './PagerGestures'
import type { Point } from './zoom'

/** How far a page has to be drawn, compared with its own size, to be put away. */
const far = 0.15
/** In pixels per millisecond. */
const fast = 0.6

/** A page that follows the finger, smaller and fainter the further it goes, and closes when it is let go far or fast. */
export class DragAway implements Drag {
  private page: HTMLElement | null = null
  private by: Point = { x: 0, y: 0 }

  constructor(
    private readonly close: () => void,
    readonly accepts: (by: Point) => boolean = () => true,
  ) {}

  attach = (page: HTMLElement | null): void => {
    this.page = page
  }

  move(by: Point): void {
    this.by = by
    this.page!.style.transition = 'none'
    this.draw()
  }

  end(speed: Point): void {
    if (this.amount > far || Math.hypot(speed.x, speed.y) > fast) {
      this.close()
      return
    }
    this.by = { x: 0, y: 0 }
    this.page!.style.transition = ''
    this.draw()
  }

  /** From 0 where it stands to 1 when it has left the screen. */
  private get amount(): number {
    const { clientWidth, clientHeight } = this.page!
    return Math.min(1, Math.max(Math.abs(this.by.x) / clientWidth, Math.abs(this.by.y) / clientHeight))
  }

  private draw(): void {
    const { x, y } = this.by
    const { style } = this.page!
    style.transform = x || y ? `translate(${x}px, ${y}px) scale(${1 - this.amount * 0.2})` : ''
    style.setProperty('--solid', String(1 - this.amount))
  }
}
