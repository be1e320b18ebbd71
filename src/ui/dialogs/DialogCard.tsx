import type { ReactNode } from 'react'
import { scaledLength } from '../look/scaledLength'
import styles from './DialogCard.module.css'

interface Props {
  /** Absent, the card is as tall as its content. */
  height?: number
  children: ReactNode
}

/** The dark glass card that short messages and questions stand on. */
export function DialogCard({ height, children }: Props) {
  return (
    <section className={styles.card} style={{ minHeight: height && scaledLength(height) }}>
      {children}
    </section>
  )
}
