import { observable, runInAction } from 'mobx'
import { type RefObject, useEffect } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { backSwipeEdgeWidth, isFling, useDrag } from '../../ui/gestures/useDrag'

/** Active while the user drags a page to the right, which reveals the page below. */
export const swipeBack = observable({ isActive: false })
const setSwipeActive = (isActive: boolean) => runInAction(() => Object.assign(swipeBack, { isActive }))

/** Closes the page if the user drags it from the left edge of the screen to the right, far or fast enough. */
export function useSwipeBack(page: RefObject<HTMLDivElement | null>, entry: RouteEntry): void {
  const attach = useDrag({
    shouldStart({ pointerType, clientX }) {
      const canGoBack = entry.kind === 'page' && entry.isDismissible !== false
      const isTop = navigator.top === entry && navigator.stack.length > 1
      const { left } = page.current!.getBoundingClientRect()
      return canGoBack && isTop && pointerType !== 'mouse' && clientX - left <= backSwipeEdgeWidth
    },
    onMove({ x }) {
      if (x > 0 && !swipeBack.isActive) setSwipeActive(true)
      page.current!.style.transform = `translateX(${Math.max(0, x)}px)`
    },
    async onEnd({ x }, duration, { type }) {
      const view = page.current!
      const distance = Math.max(0, x)
      const isCancelled = type === 'pointercancel'
      const shouldClose = !isCancelled && (isFling(distance, duration) || distance > view.offsetWidth / 2)
      if (shouldClose) {
        navigator.remove(entry)
      } else {
        view.style.transform = ''
        await view.animate([{ transform: `translateX(${distance}px)` }, { transform: 'none' }], 160).finished
      }
      setSwipeActive(false)
    },
  })
  useEffect(() => attach(page.current), [attach, page])
}
