/*
 * Shows a row of images in a sheet that can be dragged away, while a check in the background weeds
 * out those that don't load. The pager, the thumbnails and the download all work on the remaining
 * items and share one index. If nothing remains, a retry runs the same check on the full list
 * again.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { LoadFailure } from '../../widgets/LoadFailure'
import { downloadMedia } from '../download/downloadMedia'
import { NetImagePreload } from '../download/NetImagePreload'
import { DragToDismiss } from '../viewer/DragToDismiss'
import { Zoomable, ZoomPager } from '../viewer/ZoomPager'
import { MediaShimmer } from './MediaShimmer'
import { MediaViewerSheet } from './MediaViewerSheet'
import { ThumbnailStrip } from './ThumbnailStrip'

export function ChatHorizontalScrollMediaViewerWidget({ items }: { items: readonly ImageItem[] }) {
  // Starts with all items, so that the pager appears without waiting for the check.
  const [visibleItems, setVisibleItems] = useState(items)
  const [index, setIndex] = useState(0)
  const [drag] = useState(
    () =>
      new DragToDismiss(
        () => navigator.pop(),
        ({ y }) => y > 0,
      ),
  )
  // The check below finishes some time after it started. It reads the index from this ref, as its
  // own closure would miss any swipe made meanwhile.
  const latestIndex = useRef(index)
  latestIndex.current = index

  /** Removes images that can't be loaded. The current one stays on the screen unless it's one of them. */
  const removeBrokenImages = useCallback(async () => {
    const loadedItems = await NetImagePreload.filterAndPreloadList(items, ({ url }) => url)
    // Sets the full list even if nothing was removed, because a retry may follow a check that had
    // emptied it.
    if (loadedItems.length === items.length) return setVisibleItems(items)
    const newIndex = loadedItems.indexOf(items[latestIndex.current]!)
    setVisibleItems(loadedItems)
    // With A, B, C, D and C on the screen, losing A gives index 1, which is still C. Losing C
    // itself keeps index 2, now D. Losing D while it is shown gives min(3, 2) = 2, the new last
    // one. An empty list gives 0.
    setIndex(newIndex >= 0 ? newIndex : Math.max(0, Math.min(latestIndex.current, loadedItems.length - 1)))
  }, [items])
  useEffect(() => void removeBrokenImages(), [removeBrokenImages])

  return (
    <MediaViewerSheet
      drag={drag}
      onDownload={() => {
        // Undefined once every image has been removed; the button then does nothing.
        const item = visibleItems[index]
        if (item) void downloadMedia('image', { url: item.url, ...(item.title && { title: item.title }) })
      }}
    >
      {visibleItems.length === 0 ? (
        <LoadFailure onRetry={() => void removeBrokenImages()} />
      ) : (
        <ZoomPager count={visibleItems.length} index={index} onIndexChange={setIndex} verticalDrag={drag}>
          {(page) => (
            <Zoomable key={visibleItems[page]!.url}>
              <NetworkImage
                url={visibleItems[page]!.url}
                fit="contain"
                placeholder={<MediaShimmer />}
                errorView={<MediaShimmer />}
              />
            </Zoomable>
          )}
        </ZoomPager>
      )}
      <ThumbnailStrip
        items={visibleItems.map(({ url }) => ({ url, isVideo: false }))}
        index={index}
        onSelect={setIndex}
      />
    </MediaViewerSheet>
  )
}
