import type { PointerEvent } from 'react'
import { backSwipeEdgeWidth, claimPointerEvent, dragThreshold } from '../../gestures/useDrag'
import { clampOffset, fitWithin, type Point, type Rect } from './zoomGeometry'

export interface PagerOptions {
  count: number
  onIndexChange: (index: number) => void
  /** Maximum zoom, where 1 means that the image fits the page. 5 by default. */
  maxScale?: (image: Rect, page: Rect) => number
  /** False if taps have another meaning. */
  zoomsOnDoubleTap?: boolean
  /** False if swiping doesn't lead to the next page. */
  isSwipeEnabled?: boolean
  /** Handles vertical drags while the image isn't zoomed. */
  verticalDrag?: VerticalDragHandler | undefined
}

/** `offset` is the distance from the start of the drag. */
export interface VerticalDragHandler {
  acceptsDirection(offset: Point): boolean
  onMove(offset: Point): void
  /** In pixels per millisecond. */
  onEnd(velocity: Point): void
}

/** The gap between two pages, in pixels. */
export const pageGap = 16
const settleEasing = 'cubic-bezier(0.2, 0.9, 0.25, 1)'
const pageTransitionMs = 300
const zoomTransitionMs = 260
const flingTransitionMs = 420
const maxDoubleTapDelay = 320
/** In pixels. */
const maxDoubleTapDistance = 40
/** A finger that has rested for longer than this before it's lifted doesn't flick. */
const maxFlickPauseMs = 80
/** In pixels per millisecond. */
const minFlickSpeed = 0.3
/** When released, a zoomed image glides as far as it would have moved in this time. */
const flingMs = 160
/** Beyond the first and last page, the row moves by this fraction of the finger's movement. */
const edgeDragRatio = 0.35

/**
 * Gestures for a row of pages with one image each: swipe to the next page, pinch, pan, double-tap. Updates the elements'
 * styles itself, so that React only rerenders when the page changes.
 */
export class PagerGestures {
  private readonly pointers = new Map<number, Point>()
  private readonly pages = new Map<number, HTMLElement>()
  /** Horizontal distance of the row from its resting position. */
  private rowOffset = 0
  private scale = 1
  private imageOffset: Point = { x: 0, y: 0 }
  private velocity: Point = { x: 0, y: 0 }
  private lastMoveTime = 0
  /** Undefined until the finger has moved far enough. With "none", the pager ignores it. */
  private gesture: 'none' | 'swiping' | 'panning' | 'pinching' | 'dragging' | undefined
  private dragOffset: Point = { x: 0, y: 0 }
  private lastTap: (Point & { time: number }) | undefined

  private row!: HTMLElement

  constructor(
    private index: number,
    public options: PagerOptions,
  ) {}

  /** The `ref` of the element that contains all pages side by side. */
  attach = (row: HTMLDivElement | null) => {
    if (!row) return
    this.row = row
    this.positionRow(0)
    // Keeps the surrounding sheet from being dragged while the image is zoomed.
    const claimWhileZoomed = (event: globalThis.PointerEvent) => this.scale > 1 && claimPointerEvent(event)
    // Keeps a swipe from scrolling. Otherwise, the next tap would only stop the scrolling.
    const preventScroll = (event: TouchEvent) => event.cancelable && event.preventDefault()
    row.addEventListener('pointerdown', claimWhileZoomed)
    row.addEventListener('touchmove', preventScroll, { passive: false })
    // The position of a zoomed image is meaningless after a resize, for example when the phone is rotated.
    const observer = new ResizeObserver(() => this.resetZoom(0))
    observer.observe(row)
    return () => {
      observer.disconnect()
      row.removeEventListener('pointerdown', claimWhileZoomed)
      row.removeEventListener('touchmove', preventScroll)
    }
  }

  /** `page` is the element that is zoomed, or null when it's removed. */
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
    const rowRect = this.row.getBoundingClientRect()
    const isAtEdge = event.clientX - this.row.parentElement!.getBoundingClientRect().left < backSwipeEdgeWidth
    const isBackSwipe = event.pointerType !== 'mouse' && isAtEdge
    if (isBackSwipe || event.button > 0 || this.pointers.size === 2) return
    if (this.pointers.size === 0) {
      // The row may still be moving, so continue from its current position. Rounded, so that the offset at rest is 0.
      const rowX = rowRect.left - this.row.parentElement!.getBoundingClientRect().left
      this.rowOffset = Math.round(rowX + this.index * this.pageStride)
      this.positionRow(0)
      this.gesture = undefined
      this.velocity = { x: 0, y: 0 }
    } else {
      if (this.gesture === 'dragging') this.options.verticalDrag?.onEnd({ x: 0, y: 0 })
      this.gesture = 'pinching'
      // Keeps the elements below from treating a touch with two fingers as a tap.
      for (const id of [...this.pointers.keys(), event.pointerId]) this.capture(id)
    }
    this.pointers.set(event.pointerId, { x: event.clientX, y: event.clientY })
    this.lastMoveTime = event.timeStamp
  }

  handlePointerMove = (event: PointerEvent): void => {
    const previous = this.pointers.get(event.pointerId)
    if (!previous) return
    const position = { x: event.clientX, y: event.clientY }
    const movement = { x: position.x - previous.x, y: position.y - previous.y }
    if (this.gesture === 'pinching') {
      const otherFinger = [...this.pointers].find(([id]) => id !== event.pointerId)?.[1]
      if (otherFinger) this.pinch(previous, position, otherFinger)
    } else {
      if (!this.gesture) {
        if (Math.hypot(movement.x, movement.y) < dragThreshold) return
        this.gesture = this.detectGesture(movement)
        this.capture(event.pointerId)
      }
      const time = Math.max(1, event.timeStamp - this.lastMoveTime)
      this.velocity = { x: movement.x / time, y: movement.y / time }
      this.lastMoveTime = event.timeStamp
      if (this.gesture === 'swiping') this.dragRow(this.rowOffset + movement.x)
      if (this.gesture === 'panning') this.panImage(movement)
      if (this.gesture === 'dragging') {
        this.dragOffset = { x: this.dragOffset.x + movement.x, y: this.dragOffset.y + movement.y }
        this.options.verticalDrag!.onMove(this.dragOffset)
      }
    }
    this.pointers.set(event.pointerId, position)
  }

  handlePointerUp = (event: PointerEvent): void => {
    if (!this.pointers.delete(event.pointerId)) return
    if (this.pointers.size === 1) {
      // One finger is left after a pinch, and pans the zoomed image.
      this.gesture = this.scale > 1 ? 'panning' : 'none'
      return
    }
    // Reset a barely zoomed image, so that it can be swiped again.
    const isBarelyZoomed = this.scale > 1 && this.scale < 1.1
    if (isBarelyZoomed) this.resetZoom(zoomTransitionMs)
    const hasRested = event.timeStamp - this.lastMoveTime > maxFlickPauseMs
    if (hasRested) this.velocity = { x: 0, y: 0 }
    if (this.gesture === 'dragging') this.options.verticalDrag?.onEnd(this.velocity)
    const isTap = !this.gesture && event.type === 'pointerup'
    if (isTap) this.handleTap(event)
    else if (this.rowOffset === 0 && this.gesture === 'panning') this.flingImage()
    this.snapToPage()
  }

  private detectGesture(movement: Point): typeof this.gesture {
    if (this.scale > 1) return 'panning'
    const isHorizontal = Math.abs(movement.x) > Math.abs(movement.y)
    if (isHorizontal) return this.options.isSwipeEnabled === false ? 'none' : 'swiping'
    this.dragOffset = { x: 0, y: 0 }
    return this.options.verticalDrag?.acceptsDirection(movement) ? 'dragging' : 'none'
  }

  /** Sends the pointer's further events to the pager. Until then, the finger can still tap elements on the page. */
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

  /** Position and size of the current image on its page when it isn't zoomed. */
  private get imageRect(): Rect {
    const image = this.pages.get(this.index)?.querySelector('img')
    return fitWithin(this.pageRect, image?.naturalWidth ?? 0, image?.naturalHeight ?? 0)
  }

  private dragRow(offset: number): void {
    const isBeyondEnd = offset > 0 ? this.index === 0 : this.index === this.options.count - 1
    const movement = offset - this.rowOffset
    this.rowOffset += isBeyondEnd ? movement * edgeDragRatio : movement
    this.positionRow(0)
  }

  /** Moves a zoomed image. Once it has reached its edge, the row moves instead. */
  private panImage(movement: Point): void {
    const target = {
      x: this.imageOffset.x + this.rowOffset + movement.x,
      y: this.imageOffset.y + movement.y,
    }
    this.imageOffset = clampOffset(target, this.scale, this.imageRect, this.pageRect)
    this.positionImage(0)
    this.dragRow(target.x - this.imageOffset.x)
  }

  /** Zooms when a finger moves between two points while the other one rests. */
  private pinch(from: Point, to: Point, other: Point): void {
    const box = this.row.parentElement!.getBoundingClientRect()
    const middle = (finger: Point) => ({
      x: (finger.x + other.x) / 2 - box.left,
      y: (finger.y + other.y) / 2 - box.top,
    })
    const distanceTo = (finger: Point) => Math.max(1, Math.hypot(finger.x - other.x, finger.y - other.y))
    const [before, after] = [middle(from), middle(to)]
    this.zoomTo((this.scale * distanceTo(to)) / distanceTo(from), before, after)
    this.positionImage(0)
  }

  /** Sets the zoom, and moves the point of the image at `before` to `after`. */
  private zoomTo(scale: number, before: Point, after = before): void {
    const { imageRect, pageRect } = this
    const maxScale = this.options.maxScale?.(imageRect, pageRect) ?? 5
    const newScale = Math.min(maxScale, Math.max(1, scale))
    const factor = newScale / this.scale
    const offset = {
      x: after.x - (before.x - this.imageOffset.x) * factor,
      y: after.y - (before.y - this.imageOffset.y) * factor,
    }
    this.scale = newScale
    this.imageOffset = clampOffset(offset, newScale, imageRect, pageRect)
  }

  private handleTap({ clientX: x, clientY: y, timeStamp: time }: PointerEvent): void {
    const previous = this.lastTap
    const isDoubleTap =
      previous &&
      time - previous.time < maxDoubleTapDelay &&
      Math.hypot(x - previous.x, y - previous.y) < maxDoubleTapDistance
    this.lastTap = isDoubleTap ? undefined : { x, y, time }
    if (!isDoubleTap || this.options.zoomsOnDoubleTap === false) return
    const box = this.row.parentElement!.getBoundingClientRect()
    this.zoomTo(this.scale > 1 ? 1 : 2, { x: x - box.left, y: y - box.top })
    this.positionImage(zoomTransitionMs)
  }

  /** Lets a zoomed image glide on after the finger was lifted. */
  private flingImage(): void {
    const target = {
      x: this.imageOffset.x + this.velocity.x * flingMs,
      y: this.imageOffset.y + this.velocity.y * flingMs,
    }
    this.imageOffset = clampOffset(target, this.scale, this.imageRect, this.pageRect)
    this.positionImage(flingTransitionMs)
  }

  /** Moves the row to the next page if it was dragged far or fast enough, or else back to the current one. */
  private snapToPage(): void {
    // In a zoomed image, a flick only pans.
    const isFast =
      this.scale === 1 &&
      Math.abs(this.velocity.x) > minFlickSpeed &&
      Math.sign(this.velocity.x) === Math.sign(this.rowOffset)
    const isFar = Math.abs(this.rowOffset) > this.pageRect.width / 2
    const next = this.index - Math.sign(this.rowOffset)
    const isOtherPage = next >= 0 && next < this.options.count && next !== this.index
    if ((isFast || isFar) && isOtherPage) {
      this.resetZoom(pageTransitionMs)
      this.index = next
      this.options.onIndexChange(next)
    }
    this.rowOffset = 0
    this.positionRow(pageTransitionMs)
  }

  private resetZoom(duration: number): void {
    this.scale = 1
    this.imageOffset = { x: 0, y: 0 }
    this.positionImage(duration)
  }

  private positionRow(duration: number): void {
    // Percentages keep the page centered when the phone is rotated.
    const x = `calc(${-this.index} * (100% + ${pageGap}px) + ${this.rowOffset}px)`
    this.row.style.transition = duration ? `transform ${duration}ms ${settleEasing}` : 'none'
    this.row.style.transform = `translate3d(${x}, 0, 0)`
  }

  private positionImage(duration: number): void {
    const page = this.pages.get(this.index)
    if (!page) return
    // Shows the image in full resolution, see ViewerImage.module.css.
    page.toggleAttribute('data-enlarged', this.scale > 1)
    page.style.transition = duration ? `transform ${duration}ms ${settleEasing}` : 'none'
    page.style.transform =
      this.scale === 1
        ? 'none'
        : `translate(${this.imageOffset.x}px, ${this.imageOffset.y}px) scale(${this.scale})`
  }
}
