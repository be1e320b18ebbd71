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

/** Pull-to-refresh header. Its icon turns with the pull, and keeps spinning while the list refreshes. */
export function CustomRefreshHeader({ headerHeight = 60, iconOffset = 0, phase }: Props) {
  const height = scaledLength(headerHeight)
  return (
    <div className={styles.header} style={{ height, marginTop: `calc(-1 * ${height})` }}>
      <span style={{ translate: `0 ${scaledLength(iconOffset)}` }}>
        {phase === 'idle' ? (
          <SvgIcon name="icon_load" size={25} className={styles.turnsWithPull} />
        ) : (
          <RotatingLoadingImage name="icon_load" size={25} />
        )}
      </span>
    </div>
  )
}
