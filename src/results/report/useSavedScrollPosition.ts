import { type RefObject, useEffect, useRef } from 'react'
import { persistProps } from '../../core/navigator/persistProps'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { type ReportProps, reportDetailPage } from '../../routes/pages'

/**
 * A report comes back where it was read to, when the phone has stopped the app meanwhile. To be called with how far that
 * is by now.
 */
export function useSavedScrollPosition(
  { message: { payload }, product, readTo = 0 }: ReportProps,
  text: RefObject<HTMLElement | null>,
): (place: number) => void {
  const place = useRef(readTo)

  useEffect(() => {
    const keep = () =>
      persistProps(reportDetailPage, { message: { payload }, product, readTo: Math.round(place.current) })
    const forget = keep()
    const stopObserving = appLifecycle.observe(keep)
    return () => {
      stopObserving()
      forget()
    }
  }, [payload, product])

  useEffect(() => {
    const scroller = text.current!.parentElement!
    // Its text is still to come, and what is drawn in it.
    const observer = new ResizeObserver(() => {
      if (scroller.scrollHeight - scroller.clientHeight < readTo) return
      observer.disconnect()
      scroller.scrollTop = readTo
    })
    if (readTo) observer.observe(text.current!)
    return () => observer.disconnect()
  }, [text, readTo])

  return (scrollTop) => {
    place.current = scrollTop
  }
}
