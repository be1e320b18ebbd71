import type { PointerEvent } from 'react'
import { backSwipeEdgeWidth, claimPointerEvent, dragThreshold } from '../../gestures/useDrag'
import { clampOffset, fitWithin, type Point, type Rect } from './zoomGeometry'

export interface PagerOptions {
  count: number
  onIndexChange: (index: number) => void
  /** How far a picture can be enlarged, compared with its fitting the page; five times unless given. */
  maxScale?: (picture: Rect, page: Rect) => number
  /** False where a tap means something else. */
  zoomsOnDoubleTap?: boolean
  /** False where fingers don't turn to the next picture. */
  isSwipeEnabled?: boolean
  /** What a finger does that moves up or down over a picture in its normal size. */
  verticalDrag?: DragHandler | undefined
}

/** Follows a finger: `by` counts from where it began. */
export interface DragHandler {
  acceptsDirection(by: Point): boolean
  onMove(by: Point): void
  /** In pixels per millisecond. */
  onEnd(speed: Point): void
}

/** Between two pictures, in pixels. */
export const pageGap = 16
const settleEasing = 'cubic-bezier(0.2, 0.9, 0.25, 1)'

/**
 * What fingers do with a row of pictures: turn to the next one, pinch, move what is enlarged, tap twice. It moves the
 * elements itself, frame by frame, and tells only when another picture has been reached.
 */
export class PagerGestures {
  private readonly pointers = new Map<number, Point>()
  private readonly pages = new Map<number, HTMLElement>()
  /** How far the row has been drawn aside from where the picture stands in the middle. */
  private rowOffset = 0
  private scale = 1
  private imageOffset: Point = { x: 0, y: 0 }
  private velocity: Point = { x: 0, y: 0 }
  private lastMoveTime = 0
  private gesture: 'nothing' | 'turning' | 'moving' | 'pinching' | 'dragging' | undefined
  private dragOffset: Point = { x: 0, y: 0 }
  private lastTap: (Point & { time: number }) | undefined

  private row!: HTMLElement

  constructor(
    private index: number,
    public options: PagerOptions,
  ) {}

  /** The element that all pages lie in, side by side. */
  attach = (row: HTMLDivElement | null) => {
    if (!row) return
    this.row = row
    this.positionRow(0)
    // A sheet around it would follow the finger down.
    const keep = (event: globalThis.PointerEvent) => this.scale > 1 && claimPointerEvent(event)
    // Otherwise the browser takes a swipe for scrolling, and the next tap for the end of that.
    const prevent = (event: TouchEvent) => event.cancelable && event.preventDefault()
    row.addEventListener('pointerdown', keep)
    row.addEventListener('touchmove', prevent, { passive: false })
    // Where an enlarged picture lay means nothing on a page of another size, as when the phone is turned.
    const observer = new ResizeObserver(() => this.resetZoom(0))
    observer.observe(row)
    return () => {
      observer.disconnect()
      row.removeEventListener('pointerdown', keep)
      row.removeEventListener('touchmove', prevent)
    }
  }

  /** The element of a picture's page that is enlarged; without one the page is gone. */
  registerPage(index: number, page: HTMLElement | null): void {
    if (page) this.pages.set(index, page)
    else this.pages.delete(index)
  }

  jumpTo(index: number): void {
    if (index === this.index) return
    this.resetZoom(0)
    this.index = index
    this.rowOffset = 0
    this.positionRow(0)
  }

  handlePointerDown = (event: PointerEvent): void => {
    const box = this.row.getBoundingClientRect()
    const isAtEdge = event.clientX - this.row.parentElement!.getBoundingClientRect().left < backSwipeEdgeWidth
    if ((event.pointerType !== 'mouse' && isAtEdge) || event.button > 0 || this.pointers.size === 2) return
    if (this.pointers.size === 0) {
      // Catches the row where it is, should it still be moving. At rest it is nowhere else, by no fraction of a pixel.
      const place = box.left - this.row.parentElement!.getBoundingClientRect().left
      this.rowOffset = Math.round(place + this.index * this.pageStride)
      this.positionRow(0)
      this.gesture = undefined
      this.velocity = { x: 0, y: 0 }
    } else {
      if (this.gesture === 'dragging') this.options.verticalDrag?.onEnd({ x: 0, y: 0 })
      this.gesture = 'pinching'
      // What a second finger begins is no tap for whatever lies beneath.
      for (const id of [...this.pointers.keys(), event.pointerId]) this.capture(id)
    }
    this.pointers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    this.lastMoveTime = event.timeStamp
  }

  handlePointerMove = (event: PointerEvent): void => {
    const finger = this.pointers.get(event.pointerId)
    if (!finger) return
    const to = { x: event.clientX, y: event.clientY }
    const by = { x: to.x - finger.x, y: to.y - finger.y }
    if (this.gesture === 'pinching') {
      const other = [...this.pointers].find(([id]) => id !== event.pointerId)?.[1]
      if (other) this.pinch(finger, to, other)
    } else {
      if (!this.gesture) {
        if (Math.hypot(by.x, by.y) < dragThreshold) return
        this.gesture = this.detectGesture(by)
        this.capture(event.pointerId)
      }
      const time = Math.max(1, event.timeStamp - this.lastMoveTime)
      this.velocity = { x: by.x / time, y: by.y / time }
      this.lastMoveTime = event.timeStamp
      if (this.gesture === 'turning') this.dragRow(this.rowOffset + by.x)
      if (this.gesture === 'moving') this.panImage(by)
      if (this.gesture === 'dragging') {
        this.dragOffset = { x: this.dragOffset.x + by.x, y: this.dragOffset.y + by.y }
        this.options.verticalDrag!.onMove(this.dragOffset)
      }
    }
    this.pointers.set(event.pointerId, to)
  }

  handlePointerUp = (event: PointerEvent): void => {
    if (!this.pointers.delete(event.pointerId)) return
    if (this.pointers.size === 1) {
      this.gesture = this.scale > 1 ? 'moving' : 'nothing'
      return
    }
    // What two fingers leave as good as normal is normal again, and can be turned.
    if (this.scale > 1 && this.scale < 1.1) this.resetZoom(260)
    // A finger that rested before it left throws nothing.
    if (event.timeStamp - this.lastMoveTime > 80) this.velocity = { x: 0, y: 0 }
    if (this.gesture === 'dragging') this.options.verticalDrag?.onEnd(this.velocity)
    if (!this.gesture && event.type === 'pointerup') this.handleTap(event)
    else if (this.rowOffset === 0 && this.gesture === 'moving') this.flingImage()
    this.snapToPage()
  }

  private detectGesture(by: Point): typeof this.gesture {
    if (this.scale > 1) return 'moving'
    if (Math.abs(by.x) > Math.abs(by.y)) return this.options.isSwipeEnabled === false ? 'nothing' : 'turning'
    this.dragOffset = { x: 0, y: 0 }
    return this.options.verticalDrag?.acceptsDirection(by) ? 'dragging' : 'nothing'
  }

  /** From now on the finger belongs to the pictures; until then it may still tap what lies on them. */
  private capture(pointerId: number): void {
    this.row.parentElement!.setPointerCapture(pointerId)
  }

  private get pageRect(): Rect {
    const { width, height } = this.row.parentElement!.getBoundingClientRect()
    return { x: 0, y: 0, width, height }
  }

  private get pageStride(): number {
    return this.pageRect.width + pageGap
  }

  /** Where the picture lies in its page while it is not enlarged. */
  private get imageRect(): Rect {
    const image = this.pages.get(this.index)?.querySelector('img')
    return fitWithin(this.pageRect, image?.naturalWidth ?? 0, image?.naturalHeight ?? 0)
  }

  private dragRow(offset: number): void {
    const isBeyondEnd = offset > 0 ? this.index === 0 : this.index === this.options.count - 1
    const change = offset - this.rowOffset
    this.rowOffset += isBeyondEnd ? change * 0.35 : change
    this.positionRow(0)
  }

  /** What the picture can't follow moves the row. */
  private panImage(by: Point): void {
    const wanted = { x: this.imageOffset.x + this.rowOffset + by.x, y: this.imageOffset.y + by.y }
    this.imageOffset = clampOffset(wanted, this.scale, this.imageRect, this.pageRect)
    this.positionImage(0)
    this.dragRow(wanted.x - this.imageOffset.x)
  }

  private pinch(from: Point, to: Point, other: Point): void {
    const box = this.row.parentElement!.getBoundingClientRect()
    const middle = (finger: Point) => ({
      x: (finger.x + other.x) / 2 - box.left,
      y: (finger.y + other.y) / 2 - box.top,
    })
    const spread = (finger: Point) => Math.max(1, Math.hypot(finger.x - other.x, finger.y - other.y))
    const [before, after] = [middle(from), middle(to)]
    this.zoomTo((this.scale * spread(to)) / spread(from), before, after)
    this.positionImage(0)
  }

  /** The spot of the picture that lay at `before` lies at `after` then. */
  private zoomTo(scale: number, before: Point, after = before): void {
    const { imageRect, pageRect } = this
    const most = this.options.maxScale?.(imageRect, pageRect) ?? 5
    const next = Math.min(most, Math.max(1, scale))
    const growth = next / this.scale
    const shift = {
      x: after.x - (before.x - this.imageOffset.x) * growth,
      y: after.y - (before.y - this.imageOffset.y) * growth,
    }
    this.scale = next
    this.imageOffset = clampOffset(shift, next, imageRect, pageRect)
  }

  private handleTap({ clientX: x, clientY: y, timeStamp: time }: PointerEvent): void {
    const last = this.lastTap
    const isSecond = last && time - last.time < 320 && Math.hypot(x - last.x, y - last.y) < 40
    this.lastTap = isSecond ? undefined : { x, y, time }
    if (!isSecond || this.options.zoomsOnDoubleTap === false) return
    const box = this.row.parentElement!.getBoundingClientRect()
    this.zoomTo(this.scale > 1 ? 1 : 2, { x: x - box.left, y: y - box.top })
    this.positionImage(260)
  }

  /** An enlarged picture goes on a little after the finger has left it. */
  private flingImage(): void {
    const wanted = {
      x: this.imageOffset.x + this.velocity.x * 160,
      y: this.imageOffset.y + this.velocity.y * 160,
    }
    this.imageOffset = clampOffset(wanted, this.scale, this.imageRect, this.pageRect)
    this.positionImage(420)
  }

  private snapToPage(): void {
    // In an enlarged picture, a quick finger looks elsewhere.
    const isFast =
      this.scale === 1 &&
      Math.abs(this.velocity.x) > 0.3 &&
      Math.sign(this.velocity.x) === Math.sign(this.rowOffset)
    const isFar = Math.abs(this.rowOffset) > this.pageRect.width / 2
    const next = this.index - Math.sign(this.rowOffset)
    if ((isFast || isFar) && next >= 0 && next < this.options.count && next !== this.index) {
      this.resetZoom(300)
      this.index = next
      this.options.onIndexChange(next)
    }
    this.rowOffset = 0
    this.positionRow(300)
  }

  private resetZoom(time: number): void {
    this.scale = 1
    this.imageOffset = { x: 0, y: 0 }
    this.positionImage(time)
  }

  private positionRow(time: number): void {
    // In shares of the page, so that the picture stays in the middle when the phone is turned.
    const x = `calc(${-this.index} * (100% + ${pageGap}px) + ${this.rowOffset}px)`
    this.row.style.transition = time ? `transform ${time}ms ${settleEasing}` : 'none'
    this.row.style.transform = `translate3d(${x}, 0, 0)`
  }

  private positionImage(time: number): void {
    const page = this.pages.get(this.index)
    if (!page) return
    // Styles show it finer then.
    page.toggleAttribute('data-enlarged', this.scale > 1)
    page.style.transition = time ? `transform ${time}ms ${settleEasing}` : 'none'
    page.style.transform =
      this.scale === 1
        ? 'none'
        : `translate(${this.imageOffset.x}px, ${this.imageOffset.y}px) scale(${this.scale})`
  }
}
