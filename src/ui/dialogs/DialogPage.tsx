import type { ReactNode } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import styles from './DialogPage.module.css'

interface Props {
  /** What a tap beside the card does; closes the dialog unless told otherwise. */
  onOutsideTap?: () => void
  /** How far what lies behind is blurred. */
  backdropBlur?: number
  children: ReactNode
}

/** The whole screen around a dialog's card, which stands in its middle. */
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
