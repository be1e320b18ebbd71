import type { ReactNode } from 'react'
import { TapHigh } from '../../widgets/TapHigh'
import styles from './MediaPreviewActionWidget.module.css'

interface Props {
  /** If missing, the pill only shows its content. */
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
