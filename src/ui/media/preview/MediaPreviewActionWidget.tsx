import type { ReactNode } from 'react'
import { TapHigh } from '../../widgets/TapHigh'
import styles from './MediaPreviewActionWidget.module.css'

interface Props {
  /** Without it the pill just shows. */
  onTap?: (() => void) | undefined
  /** What it does, for those who don't see it. */
  label?: string
  className?: string | undefined
  children: ReactNode
}

/** A pill of frosted glass over a picture or film. */
export function MediaPreviewActionWidget({ onTap, label, className = '', children }: Props) {
  return (
    <TapHigh className={`${styles.pill} ${className}`} onTap={onTap} aria-label={label}>
      {children}
    </TapHigh>
  )
}
