/*
 * Puts a heading and a content area into a `BottomSheet`.
 */
import type { ReactNode } from 'react'
import { BottomSheet } from './BottomSheet'
import styles from './TitledSheet.module.css'

interface Props {
  title: string
  /**
   * Added to the content area, not to the sheet. Undefined counts as absent, so callers can pass
   * on an optional value.
   */
  className?: string | undefined
  children: ReactNode
}

/** Bottom sheet with scrollable content below a fixed title. */
export const TitledSheet = ({ title, className = '', children }: Props) => (
  <BottomSheet className={styles.sheet}>
    <h2>{title}</h2>
    <div className={`${styles.content} ${className}`}>{children}</div>
  </BottomSheet>
)
