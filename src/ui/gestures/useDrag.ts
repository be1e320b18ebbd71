import { useCallback, useRef } from 'react'

export interface Point {
  x: number
  y: number
}

/** In pixels. Swipes that start this close to the left edge of the screen go back. */
export const backSwipeEdgeWidth = 24
/** In pixels. A finger moves up to this far even when it taps or rests. */
export const maxTapMovement = 10
/** In pixels. A movement counts as a drag from this distance on. */
export const dragThreshold = 6

/** In pixels. */
const minFlingDistance = 40
/** In pixels per millisecond. */
const minFlingSpeed = 0.5

/** True for a quick flick. Takes the distance of the whole drag in pixels and its duration in milliseconds. */
export const isFling = (distance: number, duration: number): boolean =>
  distance > minFlingDistance && distance / duration > minFlingSpeed

export interface DragHandlers {
  /** Called on `pointerdown`. Return false to ignore this finger or mouse button. */
  shouldStart?: (event: PointerEvent) => boolean
  /** Called once, when the pointer starts to move. Return false to leave the drag to an ancestor. */
  acceptsDirection?: (offset: Point) => boolean
  /** `offset` is the distance from the start of the drag. */
  onMove: (offset: Point, event: PointerEvent) => void
  /** Called only after `onMove`. `duration` is the time since `pointerdown`, in milliseconds. */
  onEnd?: (offset: Point, duration: number, event: PointerEvent) => void
}

interface Options {
  /** Minimum distance of a drag in pixels, for elements that can also be tapped. */
  threshold?: number
  /** Keeps the element and its ancestors from scrolling during a drag. */
  preventsScroll?: boolean
}

/**
 * Makes an element draggable with one finger or the mouse. Returns its `ref`. If draggable elements are nested, the
 * innermost one that accepts a drag gets it.
 */
export function useDrag(drag: DragHandlers, { threshold = 0, preventsScroll = false }: Options = {}) {
  const latest = useRef(drag)
  latest.current = drag
  return useCallback(
    (element: Element | null) =>
      element ? trackPointer(element, latest, threshold, preventsScroll) : undefined,
    [threshold, preventsScroll],
  )
}

const claimedEvents = new WeakSet<Event>()

/** Marks a pointer event as handled, so that no ancestor of the current element starts a drag. */
export const claimPointerEvent = (event: PointerEvent): void => void claimedEvents.add(event)

function trackPointer(
  element: Element,
  drag: { current: DragHandlers },
  threshold: number,
  preventsScroll: boolean,
): () => void {
  const abortController = new AbortController()
  const { signal } = abortController
  let start: PointerEvent | undefined
  let isDragging = false

  const isTracked = (event: PointerEvent) => event.pointerId === start?.pointerId
  const offsetOf = ({ clientX, clientY }: PointerEvent) => ({
    x: clientX - start!.clientX,
    y: clientY - start!.clientY,
  })
  const handleDown = (event: PointerEvent) => {
    if (isDragging) return
    const isAvailable = event.isPrimary && event.button === 0 && !claimedEvents.has(event)
    start = isAvailable && drag.current.shouldStart?.(event) !== false ? event : undefined
  }
  const handleMove = (event: PointerEvent) => {
    if (!isTracked(event)) return
    const offset = offsetOf(event)
    if (!isDragging) {
      if (Math.hypot(offset.x, offset.y) < threshold) return
      const isRejected = claimedEvents.has(event) || drag.current.acceptsDirection?.(offset) === false
      if (isRejected) {
        start = undefined
        return
      }
      isDragging = true
      // Touches are captured by their first element implicitly, a mouse isn't.
      if (event.pointerType === 'mouse') element.setPointerCapture(event.pointerId)
    }
    claimedEvents.add(event)
    drag.current.onMove(offset, event)
  }
  const handleEnd = (event: PointerEvent) => {
    if (!isTracked(event)) return
    const offset = offsetOf(event)
    const duration = event.timeStamp - start!.timeStamp
    const wasDragging = isDragging
    start = undefined
    isDragging = false
    if (wasDragging) drag.current.onEnd?.(offset, duration, event)
  }
  const listen = (
    name: `pointer${'down' | 'move' | 'up' | 'cancel'}`,
    listener: (event: PointerEvent) => void,
  ) => element.addEventListener(name, listener as EventListener, { signal, passive: true })
  listen('pointerdown', handleDown)
  listen('pointermove', handleMove)
  listen('pointerup', handleEnd)
  listen('pointercancel', handleEnd)
  if (preventsScroll) preventScroll(element, () => isDragging, signal)
  return () => abortController.abort()
}

/**
 * Keeps the element from scrolling during a drag. Listens only while it's scrolled to its top, because a non-passive
 * `touchmove` listener makes scrolling wait for the main thread.
 */
function preventScroll(element: Element, isDragging: () => boolean, signal: AbortSignal): void {
  const cancelScroll = (event: Event) => isDragging() && event.cancelable && event.preventDefault()
  const listen = () => element.addEventListener('touchmove', cancelScroll, { signal, passive: false })
  const handleScroll = () => {
    const isAtTop = element.scrollTop <= 0
    if (isAtTop) listen()
    else element.removeEventListener('touchmove', cancelScroll)
  }
  element.addEventListener('scroll', handleScroll, { signal, passive: true })
  listen()
}
