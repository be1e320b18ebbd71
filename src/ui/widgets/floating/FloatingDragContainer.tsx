import type { ReactNode } from 'react'
import styles from './FloatingDragContainer.module.css'

interface Props {
  /** FloatingDragWidgets, the last on top. */
  floating: ReactNode
  /** The page beneath them. */
  children: ReactNode
}

export function FloatingDragContainer({ floating, children }: Props) {
  return (
    <div className={styles.container}>
      {children}
      <div className={styles.floor}>{floating}</div>
    </div>
  )
}
