import type { ReactNode } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import styles from './DialogPage.module.css'

interface Props {
  /** Called on a tap outside the card. Closes the dialog by default. */
  onOutsideTap?: () => void
  /** Blur radius of the background, in px. */
  backdropBlur?: number
  children: ReactNode
}

/** Full-screen wrapper that centers a dialog's card. */
export function DialogPage({ onOutsideTap = () => navigator.pop(), backdropBlur, children }: Props) {
  return (
    <div className={styles.page}>
      <button
        type="button"
        className={styles.outside}
        style={{ backdropFilter: backdropBlur ? `blur(${backdropBlur}px)` : undefined }}
        tabIndex={-1}
        aria-hidden
        onClick={onOutsideTap}
      />
      {children}
    </div>
  )
}
