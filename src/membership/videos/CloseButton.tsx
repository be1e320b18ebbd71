import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import styles from './Films.module.css'

export const CloseButton = () => (
  <button type="button" className={styles.close} aria-label={S.current.close} onClick={() => navigator.pop()}>
    <PictureIcon name="video_close" size={50} />
  </button>
)
