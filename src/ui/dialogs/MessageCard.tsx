import type { ReactNode } from 'react'
import { units } from '../look/units'
import styles from './MessageCard.module.css'

interface Props {
  /** Absent, the card is as tall as its content. */
  height?: number
  children: ReactNode
}

/** The dark glass card that short messages and questions stand on. */
export function MessageCard({ height, children }: Props) {
  return (
    <section className={styles.card} style={{ minHeight: height && units(height) }}>
      {children}
    </section>
  )
}
