import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { imageEditPage } from '../../pages'
import { picture } from '../../pictures/picture'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { PictureIcon } from '../../widgets/PictureIcon'
import { Spinner } from '../../widgets/Spinner'
import { ViewerImage } from '../viewer/ViewerImage'
import { Zoomed } from '../viewer/ZoomPager'
import { FullImage } from './FullImage'
import { FullImageViewButton } from './FullImageViewButton'
import styles from './ImagePreviewWidget.module.css'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'
import { type ItemActions, PreviewActions } from './PreviewActions'

interface Props {
  item: MediaItem
  /** Shows the full picture at once. */
  isFull: boolean
  actions: ItemActions
}

/** One picture: its small form first, the full one when somebody wants it. */
export const ImagePreviewWidget = observer(function ImagePreviewWidget({ item, isFull, actions }: Props) {
  const { url, thumbnail, size } = item
  const [full] = useState(() => new FullImage(item))
  useEffect(() => void full.find(), [full])
  if (!url) return <img className={styles.missing} src={picture('template_list_item_placeholder')} alt="" />

  const hasSmallForm = thumbnail !== '' && thumbnail !== url
  const spinner = (
    <span className={styles.waiting}>
      <Spinner size={40} />
    </span>
  )
  const preview = hasSmallForm ? (
    <NetworkImage url={thumbnail} fit="contain" placeholder={spinner} errorView={spinner} />
  ) : (
    spinner
  )
  return (
    <>
      <Zoomed>
        {isFull || !hasSmallForm ? (
          <ViewerImage item={item} placeholder={preview} />
        ) : (
          <div className={styles.layers}>
            <ViewerImage item={{ url: thumbnail }} placeholder={spinner} />
            {full.status === 'completed' && (
              <div className={styles.full}>
                <ViewerImage item={item} placeholder={null} />
              </div>
            )}
          </div>
        )}
      </Zoomed>
      <PreviewActions
        actions={actions}
        first={hasSmallForm && !isFull && size > 0 && <FullImageViewButton full={full} size={size} />}
      >
        <MediaPreviewActionWidget
          label={S.current.edit}
          onTap={() => imageEditPage.open({ item: { url }, kind: 'slide' })}
        >
          <PictureIcon name="ic_template_edit" size={16} />
        </MediaPreviewActionWidget>
      </PreviewActions>
    </>
  )
})
