/*
 * A tap pops the navigator's topmost page, whichever that is, so the button belongs on pages that
 * are on top.
 */
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './Videos.module.css'

export const CloseButton = () => (
  <button type="button" className={styles.close} aria-label={S.current.close} onClick={() => navigator.pop()}>
    <SvgIcon name="video_close" size={50} />
  </button>
)
