/*
 * Renders the page first and then a layer for the floating widgets, which take that layer's size
 * as the bounds for dragging.
 */
import type { ReactNode } from 'react'
import styles from './FloatingDragContainer.module.css'

interface Props {
  /** FloatingDragWidgets, the last on top. */
  floatingWidgets: ReactNode
  /** The page below. */
  children: ReactNode
}

export function FloatingDragContainer({ floatingWidgets, children }: Props) {
  return (
    <div className={styles.container}>
      {children}
      <div className={styles.floor}>{floatingWidgets}</div>
    </div>
  )
}
