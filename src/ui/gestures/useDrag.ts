import { useCallback, useRef } from 'react'

export interface Point {
  x: number
  y: number
}

/** So near to the left edge a finger means the system's or the app's way back. */
export const backSwipeEdgeWidth = 24
/** A finger that taps or rests never lies quite still. */
export const touchSlop = 10
/** So far it goes before it clearly draws something with it. */
export const dragThreshold = 6

/** Let go in a movement that goes on, as people throw things away; in pixels and milliseconds. */
export const isFling = (distance: number, time: number): boolean => distance > 40 && distance / time > 0.5

export interface DragHandlers {
  /** A finger or a mouse button goes down. False for one that means something else. */
  shouldStart?: (event: PointerEvent) => boolean
  /** Which way it goes first decides whether it is a drag at all. */
  acceptsDirection?: (by: Point) => boolean
  /** `by` counts from where it went down. */
  onMove: (by: Point, event: PointerEvent) => void
  /** Follows only upon a `move`. The time is that since it went down. */
  onEnd?: (by: Point, time: number, event: PointerEvent) => void
}

interface Options {
  /** So far it goes before it counts: for what can be tapped as well. */
  threshold?: number
  /** The element, or what it lies in, would scroll under the finger otherwise. */
  preventsScroll?: boolean
}

/**
 * Follows one finger over an element: give the element what this returns as its `ref`. Of drags that lie within each
 * other, the innermost one that accepts the finger has it.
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

/** Nothing around the element that hears this may follow the finger. */
export const claimPointerEvent = (event: PointerEvent): void => void claimedEvents.add(event)

function trackPointer(
  element: Element,
  drag: { current: DragHandlers },
  firstStep: number,
  holdsScroll: boolean,
): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let start: PointerEvent | undefined
  let isDragging = false

  const isOurs = (event: PointerEvent) => event.pointerId === start?.pointerId
  const wayOf = ({ clientX, clientY }: PointerEvent) => ({
    x: clientX - start!.clientX,
    y: clientY - start!.clientY,
  })
  const down = (event: PointerEvent) => {
    if (isDragging) return
    const isFree = event.isPrimary && event.button === 0 && !claimedEvents.has(event)
    start = isFree && drag.current.shouldStart?.(event) !== false ? event : undefined
  }
  const move = (event: PointerEvent) => {
    if (!isOurs(event)) return
    const by = wayOf(event)
    if (!isDragging) {
      if (Math.hypot(by.x, by.y) < firstStep) return
      if (claimedEvents.has(event) || drag.current.acceptsDirection?.(by) === false) {
        start = undefined
        return
      }
      isDragging = true
      // A finger stays with what it has touched, a mouse does not.
      if (event.pointerType === 'mouse') element.setPointerCapture(event.pointerId)
    }
    claimedEvents.add(event)
    drag.current.onMove(by, event)
  }
  const end = (event: PointerEvent) => {
    if (!isOurs(event)) return
    const [by, time, wasDragging] = [wayOf(event), event.timeStamp - start!.timeStamp, isDragging]
    start = undefined
    isDragging = false
    if (wasDragging) drag.current.onEnd?.(by, time, event)
  }
  const on = (name: `pointer${'down' | 'move' | 'up' | 'cancel'}`, listener: (event: PointerEvent) => void) =>
    element.addEventListener(name, listener as EventListener, { signal, passive: true })
  on('pointerdown', down)
  on('pointermove', move)
  on('pointerup', end)
  on('pointercancel', end)
  if (holdsScroll) preventScroll(element, () => isDragging, signal)
  return () => listening.abort()
}

/** Only at the element's top: wherever the page may refuse a scroll, each one waits until the page has time for it. */
function preventScroll(element: Element, isHeld: () => boolean, signal: AbortSignal): void {
  const hold = (event: Event) => isHeld() && event.cancelable && event.preventDefault()
  const listen = () => element.addEventListener('touchmove', hold, { signal, passive: false })
  const scrolled = () => (element.scrollTop > 0 ? element.removeEventListener('touchmove', hold) : listen())
  element.addEventListener('scroll', scrolled, { signal, passive: true })
  listen()
}
