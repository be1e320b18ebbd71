import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../../../core/EventBus'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { screenOrientation } from '../../../platform/device/screenOrientation'
import { PictureIcon } from '../../widgets/PictureIcon'
import { downloadMedia } from '../download/downloadMedia'
import { DragAway } from '../viewer/DragAway'
import { ZoomPager } from '../viewer/ZoomPager'
import type { Frame } from '../viewer/zoom'
import { ImagePreviewWidget } from './ImagePreviewWidget'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'
import type { MediaPreview } from './MediaPreviewDialog'
import styles from './MediaPreviewPage.module.css'
import type { ItemActions } from './PreviewActions'
import { VideoPreviewWidget } from './VideoPreviewWidget'

/** Three times the size at which the picture covers the page. */
const maxScale = (picture: Frame, page: Frame) =>
  3 * Math.max(page.width / picture.width, page.height / picture.height)

export const MediaPreviewPage = observer(function MediaPreviewPage(preview: MediaPreview) {
  const { mediaItems, initialIndex = 0, showRemix = false } = preview
  const [index, setIndex] = useState(initialIndex)
  const [drag] = useState(() => new DragAway(() => navigator.pop()))

  useEffect(() => {
    screenOrientation.turnFreely()
    const stopListening = eventBus.onText((text) => {
      const route = navigator.stack.find(({ name }) => name === '/MediaPreviewDialog')
      if (text === 'media_review_page_close' && route) navigator.remove(route)
    })
    return () => {
      stopListening()
      screenOrientation.keepUpright()
    }
  }, [])

  return (
    <div ref={drag.attach} className={styles.page} data-whole-window="turned">
      <h2 hidden>{S.current.preview}</h2>
      <ZoomPager
        count={mediaItems.length}
        index={index}
        onIndexChange={setIndex}
        maxScale={maxScale}
        drag={drag}
      >
        {(page) => {
          const item = mediaItems[page]!
          const actions = actionsFor(preview, item, page)
          return item.type === 'image' ? (
            <ImagePreviewWidget item={item} isFull={showRemix} actions={actions} />
          ) : (
            <VideoPreviewWidget item={item} isCurrent={page === index} actions={actions} />
          )
        }}
      </ZoomPager>
      <header className={styles.bar}>
        {index + 1}/{mediaItems.length}
        <MediaPreviewActionWidget label={S.current.close} onTap={() => navigator.pop()}>
          <PictureIcon name="ic_mine_close" size={20} />
        </MediaPreviewActionWidget>
      </header>
    </div>
  )
})

function actionsFor(preview: MediaPreview, item: MediaItem, index: number): ItemActions {
  const { onDownload = save, onRemix, customBottomActions } = preview
  const remix = () => {
    // It leads on to the composer, which lies beneath.
    navigator.pop()
    onRemix!(item)
  }
  return {
    download: () => onDownload(item),
    remix: onRemix && item.isTemplate ? remix : undefined,
    custom: customBottomActions?.(item, index),
  }
}

/** Named after this moment. */
const save = ({ type, url }: MediaItem) =>
  void downloadMedia(type, { url, title: new Date().toLocaleString('sv').replace(' ', 'T') })
