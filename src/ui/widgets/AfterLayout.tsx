import { type ReactNode, useEffect, useRef } from 'react'

interface Props {
  /** Called after the first layout and after every resize, but not on scroll. */
  onLayout: (rect: DOMRect) => void
  children: ReactNode
}

export function AfterLayout({ onLayout, children }: Props) {
  const view = useRef<HTMLDivElement>(null)
  const latestOnLayout = useRef(onLayout)
  latestOnLayout.current = onLayout

  useEffect(() => {
    const observer = new ResizeObserver(() => latestOnLayout.current(view.current!.getBoundingClientRect()))
    observer.observe(view.current!)
    return () => observer.disconnect()
  }, [])
  return <div ref={view}>{children}</div>
}
