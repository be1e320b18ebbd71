import { type ReactNode, useEffect, useRef, useState } from 'react'
import styles from './Collapse.module.css'

interface Props {
  isOpen: boolean
  children: ReactNode
}

/** Makes room for its content, and takes the room back. What is folded away isn't there. */
export function Collapse({ isOpen, children }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  const [isThere, setIsThere] = useState(isOpen)
  useEffect(() => {
    if (!isOpen) return
    // Laid out folded, it has something to unfold from.
    frame.current!.getBoundingClientRect()
    setIsThere(true)
  }, [isOpen])
  if (!isOpen && !isThere) return null
  return (
    <div
      ref={frame}
      className={`${styles.frame} ${isOpen && isThere ? '' : styles.folded}`}
      onTransitionEnd={({ target, currentTarget }) => {
        if (target === currentTarget && !isOpen) setIsThere(false)
      }}
    >
      <div>{children}</div>
    </div>
  )
}
