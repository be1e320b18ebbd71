import { type ReactNode, useEffect, useRef, useState } from 'react'
import styles from './Collapse.module.css'

interface Props {
  isOpen: boolean
  children: ReactNode
}

/** Expands or collapses its content with an animation, and unmounts collapsed content. */
export function Collapse({ isOpen, children }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  const [hasExpanded, setHasExpanded] = useState(isOpen)
  useEffect(() => {
    if (!isOpen) return
    // Forces a layout in the collapsed state, as the start of the transition.
    frame.current!.getBoundingClientRect()
    setHasExpanded(true)
  }, [isOpen])
  if (!isOpen && !hasExpanded) return null
  const isExpanded = isOpen && hasExpanded
  return (
    <div
      ref={frame}
      className={`${styles.frame} ${isExpanded ? '' : styles.collapsed}`}
      onTransitionEnd={({ target, currentTarget }) => {
        if (target === currentTarget && !isOpen) setHasExpanded(false)
      }}
    >
      <div>{children}</div>
    </div>
  )
}
