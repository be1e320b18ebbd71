/*
 * Draws a crossed-out picture or video symbol as inline SVG.
 */
import styles from './FailedMediaIcon.module.css'

/**
 * The diagonal stroke `M4 21 20 3` is appended to either path, so each must be complete path data
 * by itself.
 */
const imageIconPath = 'm3.5 16 4.4-4.2 3 2.8M14 13.5l2-1.9 4.6 4.3'
const videoIconPath = 'm10 9.200 4.800 2.800L10 14.800z'

/** Placeholder for an image or video that failed to load. */
export function FailedMediaIcon({ isVideo = false }: { isVideo?: boolean }) {
  return (
    <span className={styles.box}>
      <svg viewBox="0 0 24 24" aria-hidden>
        <rect x="3" y="4" width="18" height="16" rx="3.5" />
        <path d={`${isVideo ? videoIconPath : imageIconPath}M4 21 20 3`} />
      </svg>
    </span>
  )
}
