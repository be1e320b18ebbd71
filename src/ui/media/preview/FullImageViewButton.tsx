/*
 * Turns the state of a FullImageDownload into one pill that changes its role: start with the file
 * size, cancel with the percentage, then a plain check mark. It keeps no state itself and redraws
 * because it observes the download.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { SvgIcon } from '../../widgets/SvgIcon'
import { type FullImageDownload, formatFileSize } from './FullImageDownload'
import styles from './FullImageViewButton.module.css'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'

interface Props {
  download: FullImageDownload
  /** In bytes. */
  size: number
}

/** Downloads the full version of an image, and shows the progress. */
export const FullImageViewButton = observer(function FullImageViewButton({ download, size }: Props) {
  // Without onTap, so a finished download can't be started again.
  if (download.status === 'completed') {
    return (
      <MediaPreviewActionWidget className={styles.done}>
        <SvgIcon name="choose" size={16} color="#fff" />
      </MediaPreviewActionWidget>
    )
  }
  // One handler serves both states, as toggleDownload picks by status. A progress of 0.4567 shows
  // as 45.7%.
  return (
    <MediaPreviewActionWidget className={styles.button} onTap={() => download.toggleDownload()}>
      {download.status === 'idle' ? (
        <>
          {S.current.fullImage} <i>{formatFileSize(size)}</i>
        </>
      ) : (
        <>
          <i>{(download.progress * 100).toFixed(1)}%</i>
          <SvgIcon name="ic_mine_close" size={16} />
        </>
      )}
    </MediaPreviewActionWidget>
  )
})
