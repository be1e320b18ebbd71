import { observable, runInAction } from 'mobx'
import { type RefObject, useEffect } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { backSwipeEdgeWidth, isFling, useDrag } from '../../ui/gestures/useDrag'

/** While a finger draws a page aside, the page below shows. */
export const swipeBack = observable({ isActive: false })
const setSwipeActive = (isActive: boolean) => runInAction(() => Object.assign(swipeBack, { isActive }))

/** A finger that starts at the left edge draws the page aside; far or fast enough, and the page closes. */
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
    async onEnd({ x }, time, { type }) {
      const view = page.current!
      const moved = Math.max(0, x)
      if (type !== 'pointercancel' && (isFling(moved, time) || moved > view.offsetWidth / 2)) {
        navigator.remove(entry)
      } else {
        view.style.transform = ''
        await view.animate([{ transform: `translateX(${moved}px)` }, { transform: 'none' }], 160).finished
      }
      setSwipeActive(false)
    },
  })
  useEffect(() => attach(page.current), [attach, page])
}
