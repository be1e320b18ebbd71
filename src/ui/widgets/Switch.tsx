import type { ReactNode } from 'react'
import styles from './Switch.module.css'

interface Props {
  isOn: boolean
  onToggle: () => void
  isDisabled?: boolean
  className?: string | undefined
  /** Label. */
  children: ReactNode
}

/** Full-width switch that also toggles on a tap on its label. */
export const Switch = ({ isOn, onToggle, isDisabled = false, className = '', children }: Props) => (
  <button
    type="button"
    role="switch"
    aria-checked={isOn}
    disabled={isDisabled}
    className={`${styles.line} ${className}`}
    onClick={onToggle}
  >
    {children}
    <i />
  </button>
)
