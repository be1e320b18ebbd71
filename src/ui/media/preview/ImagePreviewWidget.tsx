import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { imageEditPage } from '../../pages'
import { svgUrl } from '../../pictures/svgUrl'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { Spinner } from '../../widgets/Spinner'
import { SvgIcon } from '../../widgets/SvgIcon'
import { ViewerImage } from '../viewer/ViewerImage'
import { Zoomable } from '../viewer/ZoomPager'
import { FullImageDownload } from './FullImageDownload'
import { FullImageViewButton } from './FullImageViewButton'
import styles from './ImagePreviewWidget.module.css'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'
import { type ItemActions, PreviewActions } from './PreviewActions'

interface Props {
  item: MediaItem
  /** Shows the full picture at once. */
  showsFullImage: boolean
  actions: ItemActions
}

/** One picture: its small form first, the full one when somebody wants it. */
export const ImagePreviewWidget = observer(function ImagePreviewWidget({
  item,
  showsFullImage,
  actions,
}: Props) {
  const { url, thumbnail, size } = item
  const [full] = useState(() => new FullImageDownload(item))
  useEffect(() => void full.loadIfCached(), [full])
  if (!url) return <img className={styles.missing} src={svgUrl('template_list_item_placeholder')} alt="" />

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
      <Zoomable>
        {showsFullImage || !hasSmallForm ? (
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
      </Zoomable>
      <PreviewActions
        actions={actions}
        leading={
          hasSmallForm && !showsFullImage && size > 0 && <FullImageViewButton download={full} size={size} />
        }
      >
        <MediaPreviewActionWidget
          label={S.current.edit}
          onTap={() => imageEditPage.open({ item: { url }, kind: 'slide' })}
        >
          <SvgIcon name="ic_template_edit" size={16} />
        </MediaPreviewActionWidget>
      </PreviewActions>
    </>
  )
})
