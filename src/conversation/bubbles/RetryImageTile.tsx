import { useEffect } from 'react'
import { S } from '../../l10n/S'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './RetryImageTile.module.css'

interface Props {
  onRetry: () => void
  /**
   * While the tile is visible, its container must not be a button, because screen readers can't find nested buttons.
   */
  onVisibleChange: (isShown: boolean) => void
  isLight?: boolean
}

/** Shown in place of an image that failed to load. Tapping it retries. */
export function RetryImageTile({ onRetry, onVisibleChange, isLight = false }: Props) {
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
