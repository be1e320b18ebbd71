import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { PictureIcon } from '../../widgets/PictureIcon'
import { type FullImage, formatSize } from './FullImage'
import styles from './FullImageViewButton.module.css'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'

interface Props {
  full: FullImage
  /** In bytes. */
  size: number
}

/** Fetches the large form of a picture, and shows how far it is. */
export const FullImageViewButton = observer(function FullImageViewButton({ full, size }: Props) {
  if (full.status === 'completed') {
    return (
      <MediaPreviewActionWidget className={styles.done}>
        <PictureIcon name="choose" size={16} color="#fff" />
      </MediaPreviewActionWidget>
    )
  }
  return (
    <MediaPreviewActionWidget className={styles.button} onTap={() => full.toggle()}>
      {full.status === 'idle' ? (
        <>
          {S.current.fullImage} <i>{formatSize(size)}</i>
        </>
      ) : (
        <>
          <i>{(full.progress * 100).toFixed(1)}%</i>
          <PictureIcon name="ic_mine_close" size={16} />
        </>
      )}
    </MediaPreviewActionWidget>
  )
})
