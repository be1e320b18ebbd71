import { observable, runInAction } from 'mobx'
import { type PointerEvent, type RefObject, useRef } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'

const edge = 24

/** While a finger draws a page aside, the page below shows. */
export const swipeBack = observable({ isActive: false })
const setActive = (isActive: boolean) => runInAction(() => Object.assign(swipeBack, { isActive }))

/** A finger that starts at the left edge draws the page aside; far or fast enough, and the page closes. */
export function useSwipeBack(page: RefObject<HTMLDivElement | null>, entry: RouteEntry) {
  const start = useRef<{ x: number; time: number } | null>(null)
  const distance = (event: PointerEvent) => Math.max(0, event.clientX - (start.current?.x ?? event.clientX))

  const end = async (event: PointerEvent, isCancelled: boolean) => {
    const view = page.current
    if (!start.current || !view) return
    const moved = distance(event)
    const isFast = moved > 40 && moved / (event.timeStamp - start.current.time) > 0.5
    start.current = null
    if (!isCancelled && (isFast || moved > view.offsetWidth / 2)) {
      navigator.remove(entry)
    } else {
      view.style.transform = ''
      await view.animate([{ transform: `translateX(${moved}px)` }, { transform: 'none' }], 160).finished
    }
    setActive(false)
  }

  return {
    onPointerDown(event: PointerEvent) {
      const left = page.current?.getBoundingClientRect().left ?? 0
      const canGoBack = entry.kind === 'page' && entry.isDismissible !== false
      const isTop = navigator.top === entry && navigator.stack.length > 1
      if (!canGoBack || !isTop || event.pointerType === 'mouse' || event.clientX - left > edge) return
      start.current = { x: event.clientX, time: event.timeStamp }
    },
    onPointerMove(event: PointerEvent) {
      if (!start.current || !page.current) return
      if (distance(event) > 0 && !swipeBack.isActive) setActive(true)
      page.current.style.transform = `translateX(${distance(event)}px)`
    },
    onPointerUp: (event: PointerEvent) => end(event, false),
    onPointerCancel: (event: PointerEvent) => end(event, true),
  }
}
