import type { ReactNode } from 'react'
import { TapHigh } from '../../widgets/TapHigh'
import styles from './MediaPreviewActionWidget.module.css'

interface Props {
  /** Without it, the pill isn't a button. */
  onTap?: (() => void) | undefined
  /** For screen readers. */
  label?: string
  className?: string | undefined
  children: ReactNode
}

/** A pill-shaped button of frosted glass, for use on top of an image or video. */
export function MediaPreviewActionWidget({ onTap, label, className = '', children }: Props) {
  return (
    <TapHigh className={`${styles.pill} ${className}`} onTap={onTap} aria-label={label}>
      {children}
    </TapHigh>
  )
}
