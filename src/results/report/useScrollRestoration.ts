import { type RefObject, useEffect, useRef } from 'react'
import { persistProps } from '../../core/navigator/persistProps'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { type ReportProps, reportPage } from '../../routes/pages'

/**
 * Restores the scroll position of a report if the phone has killed the app. Returns a function to call with each new
 * position.
 */
export function useScrollRestoration(
  { message: { payload }, product, readTo = 0 }: ReportProps,
  text: RefObject<HTMLElement | null>,
): (scrollTop: number) => void {
  const position = useRef(readTo)

  useEffect(() => {
    const persist = () =>
      persistProps(reportPage, { message: { payload }, product, readTo: Math.round(position.current) })
    const clearPersisted = persist()
    const stopObserving = appLifecycle.observe(persist)
    return () => {
      stopObserving()
      clearPersisted()
    }
  }, [payload, product])

  useEffect(() => {
    const scroller = text.current!.parentElement!
    // Wait until the text and its images have loaded.
    const observer = new ResizeObserver(() => {
      if (scroller.scrollHeight - scroller.clientHeight < readTo) return
      observer.disconnect()
      scroller.scrollTop = readTo
    })
    if (readTo) observer.observe(text.current!)
    return () => observer.disconnect()
  }, [text, readTo])

  return (scrollTop) => {
    position.current = scrollTop
  }
}
