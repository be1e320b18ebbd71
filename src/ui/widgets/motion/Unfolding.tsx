import { type ReactNode, useEffect, useRef, useState } from 'react'
import styles from './Unfolding.module.css'

interface Props {
  isOpen: boolean
  children: ReactNode
}

/** Makes room for its content, and takes the room back. What is folded away isn't there. */
export function Unfolding({ isOpen, children }: Props) {
  const wasOpen = useRef(isOpen)
  const [isThere, setIsThere] = useState(isOpen)
  useEffect(() => {
    if (isOpen) setIsThere(true)
    else wasOpen.current = false
  }, [isOpen])
  if (!isOpen && !isThere) return null
  return (
    <div
      className={`${styles.frame} ${isOpen ? '' : styles.folded} ${wasOpen.current ? '' : styles.unfolding}`}
      onTransitionEnd={({ target, currentTarget }) => {
        if (target === currentTarget && !isOpen) setIsThere(false)
      }}
    >
      <div>{children}</div>
    </div>
  )
}
