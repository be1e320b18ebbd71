import { scaledLength } from '../../look/scaledLength'
import { RotatingLoadingImage } from '../images/RotatingLoadingImage'
import { SvgIcon } from '../SvgIcon'
import styles from './CustomRefreshHeader.module.css'
import type { RefreshPhase } from './usePullToRefresh'

interface Props {
  headerHeight?: number
  /** Moves the icon down, or up when negative. */
  iconOffset?: number
  phase: RefreshPhase
}

/** Lies above a list: its ring turns once while the list is pulled down, and on and on while it reloads. */
export function CustomRefreshHeader({ headerHeight = 60, iconOffset = 0, phase }: Props) {
  const height = scaledLength(headerHeight)
  return (
    <div className={styles.header} style={{ height, marginTop: `calc(-1 * ${height})` }}>
      <span style={{ translate: `0 ${scaledLength(iconOffset)}` }}>
        {phase === 'idle' ? (
          <SvgIcon name="icon_load" size={25} className={styles.still} />
        ) : (
          <RotatingLoadingImage name="icon_load" size={25} />
        )}
      </span>
    </div>
  )
}
