import { type ReactNode, useEffect, useRef } from 'react'

interface Props {
  /** Where the child stands on the screen, each time its size has changed. Scrolling alone does not count. */
  onLaidOut: (rect: DOMRect) => void
  children: ReactNode
}

export function AfterLayout({ onLaidOut, children }: Props) {
  const view = useRef<HTMLDivElement>(null)
  const latest = useRef(onLaidOut)
  latest.current = onLaidOut

  useEffect(() => {
    const observer = new ResizeObserver(() => latest.current(view.current!.getBoundingClientRect()))
    observer.observe(view.current!)
    return () => observer.disconnect()
  }, [])
  return <div ref={view}>{children}</div>
}
