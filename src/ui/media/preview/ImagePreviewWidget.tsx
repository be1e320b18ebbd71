/*
 * Shows one image of the viewer in one of two ways. If the full image is wanted at once, or there
 * is no separate thumbnail, it loads directly with the preview as its placeholder. Otherwise the
 * thumbnail is the base layer, and the full image is laid over it once FullImageDownload reports
 * completion, either from the cache on mount or after a tap on the button.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { editImageOnDesktopPage } from '../../pages'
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
  /** Loads the full image right away instead of when the user asks for it. */
  showsFullImage: boolean
  actions: ItemActions
}

/** An image: first its thumbnail, then the full version if the user asks for it. */
export const ImagePreviewWidget = observer(function ImagePreviewWidget({
  item,
  showsFullImage,
  actions,
}: Props) {
  const { url, thumbnail, size } = item
  // Created once per mount, so status and progress survive rerenders. It stays bound to the item
  // of the first render.
  const [fullImage] = useState(() => new FullImageDownload(item))
  // Stands before the early return because hooks must run on every render. With an empty url,
  // loadIfCached does nothing.
  useEffect(() => void fullImage.loadIfCached(), [fullImage])
  if (!url) return <img className={styles.missing} src={svgUrl('template_list_item_placeholder')} alt="" />

  // A thumbnail equal to the url counts as none, since there would be no larger version to offer.
  const hasThumbnail = thumbnail !== '' && thumbnail !== url
  const spinner = (
    <span className={styles.waiting}>
      <Spinner size={40} />
    </span>
  )
  // A thumbnail that fails keeps the spinner, because the full image is still loading behind this
  // placeholder.
  const preview = hasThumbnail ? (
    <NetworkImage url={thumbnail} fit="contain" placeholder={spinner} errorView={spinner} />
  ) : (
    spinner
  )
  // The thumbnail stays mounted below the full image, which therefore needs no placeholder. The
  // button also needs a size above 0, but a cached full image appears even without one.
  return (
    <>
      <Zoomable>
        {showsFullImage || !hasThumbnail ? (
          <ViewerImage item={item} placeholder={preview} />
        ) : (
          <div className={styles.layers}>
            <ViewerImage item={{ url: thumbnail }} placeholder={spinner} />
            {fullImage.status === 'completed' && (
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
          hasThumbnail &&
          !showsFullImage &&
          size > 0 && <FullImageViewButton download={fullImage} size={size} />
        }
      >
        <MediaPreviewActionWidget
          label={S.current.edit}
          onTap={() => editImageOnDesktopPage.open({ item: { url }, kind: 'slide' })}
        >
          <SvgIcon name="ic_template_edit" size={16} />
        </MediaPreviewActionWidget>
      </PreviewActions>
    </>
  )
})
