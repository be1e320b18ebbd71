/*
 * Renders a button whose look comes from the class for its `type`, with optional sizes in design
 * units as inline styles. It can be tapped only if `type` isn't 'disabled' and `onPressed` is
 * given.
 */
import type { ReactNode } from 'react'
import { scaledLength } from '../look/scaledLength'
import styles from './CustomButton.module.css'

export type ButtonType = 'primary' | 'outlined' | 'disabled'

interface Props {
  type: ButtonType
  /** If missing, the button is disabled, for example while loading. */
  onPressed?: (() => void) | undefined
  /** Vertical and horizontal. */
  padding?: readonly [number, number]
  /**
   * 0 counts as a value and gives square corners; only undefined leaves the radius to the
   * stylesheet.
   */
  radius?: number
  borderWidth?: number
  className?: string
  children: ReactNode
}

export function CustomButton({
  type,
  onPressed,
  padding,
  radius,
  borderWidth,
  className = '',
  children,
}: Props) {
  return (
    <button
      type="button"
      className={`${styles.button} ${styles[type]} ${className}`}
      style={{
        padding: padding?.map(scaledLength).join(' '),
        borderRadius: radius === undefined ? undefined : scaledLength(radius),
        borderWidth: borderWidth === undefined ? undefined : scaledLength(borderWidth),
      }}
      disabled={type === 'disabled' || !onPressed}
      onClick={onPressed}
    >
      {children}
    </button>
  )
}
