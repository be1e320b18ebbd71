import type { PointerEvent } from 'react'
import { clearStep, edge, keepFinger } from '../../gestures/useDrag'
import { containedIn, type Frame, heldWithin, type Point } from './zoom'

export interface PagerOptions {
  count: number
  onIndexChange: (index: number) => void
  /** How far a picture can be enlarged, compared with its fitting the page; five times unless given. */
  maxScale?: (picture: Frame, page: Frame) => number
  /** False where a tap means something else. */
  growsOnDoubleTap?: boolean
  /** False where fingers don't turn to the next picture. */
  canTurn?: boolean
  /** What a finger does that moves up or down over a picture in its normal size. */
  drag?: Drag | undefined
}

/** Follows a finger: `by` counts from where it began. */
export interface Drag {
  accepts(by: Point): boolean
  move(by: Point): void
  /** In pixels per millisecond. */
  end(speed: Point): void
}

/** Between two pictures, in pixels. */
export const gap = 16
const arriving = 'cubic-bezier(0.2, 0.9, 0.25, 1)'

/**
 * What fingers do with a row of pictures: turn to the next one, pinch, move what is enlarged, tap twice. It moves the
 * elements itself, frame by frame, and tells only when another picture has been reached.
 */
export class PagerGestures {
  private readonly fingers = new Map<number, Point>()
  private readonly pages = new Map<number, HTMLElement>()
  /** How far the row has been drawn aside from where the picture stands in the middle. */
  private offset = 0
  private scale = 1
  private shift: Point = { x: 0, y: 0 }
  private speed: Point = { x: 0, y: 0 }
  private lastMove = 0
  private doing: 'nothing' | 'turning' | 'moving' | 'pinching' | 'dragging' | undefined
  private dragged: Point = { x: 0, y: 0 }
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
    this.placeRow(0)
    // A sheet around it would follow the finger down.
    const keep = (event: globalThis.PointerEvent) => this.scale > 1 && keepFinger(event)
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
  hold(index: number, page: HTMLElement | null): void {
    if (page) this.pages.set(index, page)
    else this.pages.delete(index)
  }

  jumpTo(index: number): void {
    if (index === this.index) return
    this.resetZoom(0)
    this.index = index
    this.offset = 0
    this.placeRow(0)
  }

  down = (event: PointerEvent): void => {
    const box = this.row.getBoundingClientRect()
    const isAtEdge = event.clientX - this.row.parentElement!.getBoundingClientRect().left < edge
    if ((event.pointerType !== 'mouse' && isAtEdge) || event.button > 0 || this.fingers.size === 2) return
    if (this.fingers.size === 0) {
      // Catches the row where it is, should it still be moving. At rest it is nowhere else, by no fraction of a pixel.
      const place = box.left - this.row.parentElement!.getBoundingClientRect().left
      this.offset = Math.round(place + this.index * this.stride)
      this.placeRow(0)
      this.doing = undefined
      this.speed = { x: 0, y: 0 }
    } else {
      if (this.doing === 'dragging') this.options.drag?.end({ x: 0, y: 0 })
      this.doing = 'pinching'
      // What a second finger begins is no tap for whatever lies beneath.
      for (const id of [...this.fingers.keys(), event.pointerId]) this.capture(id)
    }
    this.fingers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    this.lastMove = event.timeStamp
  }

  move = (event: PointerEvent): void => {
    const finger = this.fingers.get(event.pointerId)
    if (!finger) return
    const to = { x: event.clientX, y: event.clientY }
    const by = { x: to.x - finger.x, y: to.y - finger.y }
    if (this.doing === 'pinching') {
      const other = [...this.fingers].find(([id]) => id !== event.pointerId)?.[1]
      if (other) this.pinch(finger, to, other)
    } else {
      if (!this.doing) {
        if (Math.hypot(by.x, by.y) < clearStep) return
        this.doing = this.meaningOf(by)
        this.capture(event.pointerId)
      }
      const time = Math.max(1, event.timeStamp - this.lastMove)
      this.speed = { x: by.x / time, y: by.y / time }
      this.lastMove = event.timeStamp
      if (this.doing === 'turning') this.drawRow(this.offset + by.x)
      if (this.doing === 'moving') this.moveBy(by)
      if (this.doing === 'dragging') {
        this.dragged = { x: this.dragged.x + by.x, y: this.dragged.y + by.y }
        this.options.drag!.move(this.dragged)
      }
    }
    this.fingers.set(event.pointerId, to)
  }

  up = (event: PointerEvent): void => {
    if (!this.fingers.delete(event.pointerId)) return
    if (this.fingers.size === 1) {
      this.doing = this.scale > 1 ? 'moving' : 'nothing'
      return
    }
    // What two fingers leave as good as normal is normal again, and can be turned.
    if (this.scale > 1 && this.scale < 1.1) this.resetZoom(260)
    // A finger that rested before it left throws nothing.
    if (event.timeStamp - this.lastMove > 80) this.speed = { x: 0, y: 0 }
    if (this.doing === 'dragging') this.options.drag?.end(this.speed)
    if (!this.doing && event.type === 'pointerup') this.tap(event)
    else if (this.offset === 0 && this.doing === 'moving') this.glide()
    this.settle()
  }

  private meaningOf(by: Point): typeof this.doing {
    if (this.scale > 1) return 'moving'
    if (Math.abs(by.x) > Math.abs(by.y)) return this.options.canTurn === false ? 'nothing' : 'turning'
    this.dragged = { x: 0, y: 0 }
    return this.options.drag?.accepts(by) ? 'dragging' : 'nothing'
  }

  /** From now on the finger belongs to the pictures; until then it may still tap what lies on them. */
  private capture(pointerId: number): void {
    this.row.parentElement!.setPointerCapture(pointerId)
  }

  private get page(): Frame {
    const { width, height } = this.row.parentElement!.getBoundingClientRect()
    return { x: 0, y: 0, width, height }
  }

  private get stride(): number {
    return this.page.width + gap
  }

  /** Where the picture lies in its page while it is not enlarged. */
  private get picture(): Frame {
    const image = this.pages.get(this.index)?.querySelector('img')
    return containedIn(this.page, image?.naturalWidth ?? 0, image?.naturalHeight ?? 0)
  }

  private drawRow(offset: number): void {
    const isBeyondEnd = offset > 0 ? this.index === 0 : this.index === this.options.count - 1
    const change = offset - this.offset
    this.offset += isBeyondEnd ? change * 0.35 : change
    this.placeRow(0)
  }

  /** What the picture can't follow moves the row. */
  private moveBy(by: Point): void {
    const wanted = { x: this.shift.x + this.offset + by.x, y: this.shift.y + by.y }
    this.shift = heldWithin(wanted, this.scale, this.picture, this.page)
    this.placePicture(0)
    this.drawRow(wanted.x - this.shift.x)
  }

  private pinch(from: Point, to: Point, other: Point): void {
    const box = this.row.parentElement!.getBoundingClientRect()
    const middle = (finger: Point) => ({
      x: (finger.x + other.x) / 2 - box.left,
      y: (finger.y + other.y) / 2 - box.top,
    })
    const spread = (finger: Point) => Math.max(1, Math.hypot(finger.x - other.x, finger.y - other.y))
    const [before, after] = [middle(from), middle(to)]
    this.zoom((this.scale * spread(to)) / spread(from), before, after)
    this.placePicture(0)
  }

  /** The spot of the picture that lay at `before` lies at `after` then. */
  private zoom(scale: number, before: Point, after = before): void {
    const { picture, page } = this
    const most = this.options.maxScale?.(picture, page) ?? 5
    const next = Math.min(most, Math.max(1, scale))
    const growth = next / this.scale
    const shift = {
      x: after.x - (before.x - this.shift.x) * growth,
      y: after.y - (before.y - this.shift.y) * growth,
    }
    this.scale = next
    this.shift = heldWithin(shift, next, picture, page)
  }

  private tap({ clientX: x, clientY: y, timeStamp: time }: PointerEvent): void {
    const last = this.lastTap
    const isSecond = last && time - last.time < 320 && Math.hypot(x - last.x, y - last.y) < 40
    this.lastTap = isSecond ? undefined : { x, y, time }
    if (!isSecond || this.options.growsOnDoubleTap === false) return
    const box = this.row.parentElement!.getBoundingClientRect()
    this.zoom(this.scale > 1 ? 1 : 2, { x: x - box.left, y: y - box.top })
    this.placePicture(260)
  }

  /** An enlarged picture goes on a little after the finger has left it. */
  private glide(): void {
    const wanted = { x: this.shift.x + this.speed.x * 160, y: this.shift.y + this.speed.y * 160 }
    this.shift = heldWithin(wanted, this.scale, this.picture, this.page)
    this.placePicture(420)
  }

  private settle(): void {
    // In an enlarged picture, a quick finger looks elsewhere.
    const isFast =
      this.scale === 1 && Math.abs(this.speed.x) > 0.3 && Math.sign(this.speed.x) === Math.sign(this.offset)
    const isFar = Math.abs(this.offset) > this.page.width / 2
    const next = this.index - Math.sign(this.offset)
    if ((isFast || isFar) && next >= 0 && next < this.options.count && next !== this.index) {
      this.resetZoom(300)
      this.index = next
      this.options.onIndexChange(next)
    }
    this.offset = 0
    this.placeRow(300)
  }

  private resetZoom(time: number): void {
    this.scale = 1
    this.shift = { x: 0, y: 0 }
    this.placePicture(time)
  }

  private placeRow(time: number): void {
    // In shares of the page, so that the picture stays in the middle when the phone is turned.
    const x = `calc(${-this.index} * (100% + ${gap}px) + ${this.offset}px)`
    this.row.style.transition = time ? `transform ${time}ms ${arriving}` : 'none'
    this.row.style.transform = `translate3d(${x}, 0, 0)`
  }

  private placePicture(time: number): void {
    const page = this.pages.get(this.index)
    if (!page) return
    // Styles show it finer then.
    page.toggleAttribute('data-enlarged', this.scale > 1)
    page.style.transition = time ? `transform ${time}ms ${arriving}` : 'none'
    page.style.transform =
      this.scale === 1 ? 'none' : `translate(${this.shift.x}px, ${this.shift.y}px) scale(${this.scale})`
  }
}
