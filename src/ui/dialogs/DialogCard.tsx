import type { ReactNode } from 'react'
import { scaledLength } from '../look/scaledLength'
import styles from './DialogCard.module.css'

interface Props {
  /** Minimum height. */
  height?: number
  children: ReactNode
}

/** Dark glass card for dialogs with a short text. */
export function DialogCard({ height, children }: Props) {
  return (
    <section className={styles.card} style={{ minHeight: height && scaledLength(height) }}>
      {children}
    </section>
  )
}
