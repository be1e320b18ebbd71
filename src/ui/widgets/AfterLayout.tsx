import { type ReactNode, useEffect, useRef } from 'react'

interface Props {
  /** Called after the first layout and after every resize, but not on scroll. */
  onLayout: (rect: DOMRect) => void
  children: ReactNode
}

export function AfterLayout({ onLayout, children }: Props) {
  const view = useRef<HTMLDivElement>(null)
  const latest = useRef(onLayout)
  latest.current = onLayout

  useEffect(() => {
    const observer = new ResizeObserver(() => latest.current(view.current!.getBoundingClientRect()))
    observer.observe(view.current!)
    return () => observer.disconnect()
  }, [])
  return <div ref={view}>{children}</div>
}
