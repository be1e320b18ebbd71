import { useEffect } from 'react'
import { S } from '../../l10n/S'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './RetryTile.module.css'

interface Props {
  onRetry: () => void
  /** While it shows, what it lies in may be no button: a screen reader finds none within another. */
  onVisibleChange: (isShown: boolean) => void
  isLight?: boolean
}

/** Where a picture could not be had: a tap tries again. */
export function RetryTile({ onRetry, onVisibleChange, isLight = false }: Props) {
  useEffect(() => {
    onVisibleChange(true)
    return () => onVisibleChange(false)
  }, [onVisibleChange])
  return (
    <TapHigh
      className={`${styles.tile} ${isLight ? styles.light : ''}`}
      aria-label={S.current.retry}
      onTap={onRetry}
    >
      <svg viewBox="0 0 24 24" aria-hidden>
        <path d="M5 12a7.2 7.2 0 1 0 2.3-5.3L4.5 9.2M4.5 4.5v4.7h4.7" />
      </svg>
    </TapHigh>
  )
}
