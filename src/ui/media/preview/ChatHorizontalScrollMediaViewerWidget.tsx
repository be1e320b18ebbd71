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
  const [shown, setShown] = useState(items)
  const [index, setIndex] = useState(0)
  const [drag] = useState(
    () =>
      new DragToDismiss(
        () => navigator.pop(),
        ({ y }) => y > 0,
      ),
  )
  const latest = useRef(index)
  latest.current = index

  /** The picture on the screen stays there, unless it is one of those that go. */
  const dropMissing = useCallback(async () => {
    const kept = await NetImagePreload.filterAndPreloadList(items, ({ url }) => url)
    if (kept.length === items.length) return setShown(items)
    const place = kept.indexOf(items[latest.current]!)
    setShown(kept)
    setIndex(place >= 0 ? place : Math.max(0, Math.min(latest.current, kept.length - 1)))
  }, [items])
  useEffect(() => void dropMissing(), [dropMissing])

  return (
    <MediaViewerSheet
      drag={drag}
      onDownload={() => {
        const item = shown[index]
        if (item) void downloadMedia('image', { url: item.url, ...(item.title && { title: item.title }) })
      }}
    >
      {shown.length === 0 ? (
        <LoadFailure onRetry={() => void dropMissing()} />
      ) : (
        <ZoomPager count={shown.length} index={index} onIndexChange={setIndex} verticalDrag={drag}>
          {(page) => (
            <Zoomable key={shown[page]!.url}>
              <NetworkImage
                url={shown[page]!.url}
                fit="contain"
                placeholder={<MediaShimmer />}
                errorView={<MediaShimmer />}
              />
            </Zoomable>
          )}
        </ZoomPager>
      )}
      <ThumbnailStrip
        items={shown.map(({ url }) => ({ url, isVideo: false }))}
        index={index}
        onSelect={setIndex}
      />
    </MediaViewerSheet>
  )
}
