/*
 * Full-screen pager over the media items, with a counter and a close button on top. The current
 * index lives here: ZoomPager reports changes to it, and it decides which video gets a player. One
 * DragToDismiss is shared by the page element and the pager, and closes the page through the
 * navigator. The actions of each item are built anew on render from the callbacks that the opener
 * passed in.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { eventBus } from '../../../core/EventBus'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { screenOrientation } from '../../../platform/device/screenOrientation'
import { SvgIcon } from '../../widgets/SvgIcon'
import { downloadMedia } from '../download/downloadMedia'
import { DragToDismiss } from '../viewer/DragToDismiss'
import { ZoomPager } from '../viewer/ZoomPager'
import type { Rect } from '../viewer/zoomGeometry'
import { ImagePreviewWidget } from './ImagePreviewWidget'
import { MediaPreviewActionWidget } from './MediaPreviewActionWidget'
import type { MediaPreview } from './MediaPreviewDialog'
import styles from './MediaPreviewPage.module.css'
import type { ItemActions } from './PreviewActions'
import { VideoPreviewWidget } from './VideoPreviewWidget'

/** Three times the scale at which the image covers the page. */
const maxScale = (image: Rect, page: Rect) =>
  3 * Math.max(page.width / image.width, page.height / image.height)

export const MediaPreviewPage = observer(function MediaPreviewPage(preview: MediaPreview) {
  const { mediaItems, initialIndex = 0, showRemix = false } = preview
  // The initial index only counts on the first render; after that, the pager moves it.
  const [index, setIndex] = useState(initialIndex)
  const [drag] = useState(() => new DragToDismiss(() => navigator.pop()))

  // Rotation is allowed just while this page is mounted. The cleanup locks portrait again, however
  // the page was closed.
  useEffect(() => {
    screenOrientation.allowRotation()
    // Removes the route by name instead of popping, since another page may lie on top of the
    // viewer when the text arrives.
    const stopListening = eventBus.onText((text) => {
      const route = navigator.stack.find(({ name }) => name === '/MediaPreviewDialog')
      if (text === 'media_review_page_close' && route) navigator.remove(route)
    })
    return () => {
      stopListening()
      screenOrientation.lockPortrait()
    }
  }, [])

  // For an image laid out at 400 by 300 on a page of 400 by 800, maxScale gives 3 * max(1, 2.67) =
  // 8.
  return (
    <div ref={drag.attach} className={styles.page} data-whole-window="turned">
      <h2 hidden>{S.current.preview}</h2>
      <ZoomPager
        count={mediaItems.length}
        index={index}
        onIndexChange={setIndex}
        maxScale={maxScale}
        verticalDrag={drag}
      >
        {(page) => {
          const item = mediaItems[page]!
          const actions = actionsFor(preview, item, page)
          // Every type other than image is treated as a video. Swiping away makes isCurrent false,
          // which disposes of that video's player.
          return item.type === 'image' ? (
            <ImagePreviewWidget item={item} showsFullImage={showRemix} actions={actions} />
          ) : (
            <VideoPreviewWidget item={item} isCurrent={page === index} actions={actions} />
          )
        }}
      </ZoomPager>
      <header className={styles.bar}>
        {index + 1}/{mediaItems.length}
        <MediaPreviewActionWidget label={S.current.close} onTap={() => navigator.pop()}>
          <SvgIcon name="ic_mine_close" size={20} />
        </MediaPreviewActionWidget>
      </header>
    </div>
  )
})

function actionsFor(preview: MediaPreview, item: MediaItem, index: number): ItemActions {
  // The default applies only if onDownload is undefined. The constant save is declared further
  // down, which works because this function first runs on render, after the module has been
  // evaluated.
  const { onDownload = save, onRemix, customBottomActions } = preview
  const remix = () => {
    // Close the viewer, because the user continues in the composer below it.
    navigator.pop()
    // Set whenever this runs, as remix is only handed out below if onRemix exists.
    onRemix!(item)
  }
  return {
    download: () => onDownload(item),
    remix: onRemix && item.isTemplate ? remix : undefined,
    customButtons: customBottomActions?.(item, index),
  }
}

/** Saves the item to the phone's downloads, named after the current date and time. Swedish dates have the ISO format. */
const save = ({ type, url }: MediaItem) =>
  void downloadMedia(type, { url, title: new Date().toLocaleString('sv').replace(' ', 'T') })
