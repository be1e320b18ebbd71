/*
 * Shows images and videos in one sheet, with the source of the current item, a title and
 * thumbnails. Both kinds are first brought into one shape, which the pager, the source line and
 * the strip all read. Taps on the picture and on the thumbnails set the same index. The page that
 * becomes current starts its video after a delay and closes the player when it is left.
 */
import { type MouseEvent, useEffect, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { youtubeId } from '../../../platform/media/youtube'
import { svgUrl } from '../../pictures/svgUrl'
import { CommonSourceImageWidget } from '../../widgets/images/CommonSourceImageWidget'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { SvgIcon } from '../../widgets/SvgIcon'
import { TapHigh } from '../../widgets/TapHigh'
import { downloadMedia } from '../download/downloadMedia'
import { DragToDismiss } from '../viewer/DragToDismiss'
import { Zoomable, ZoomPager } from '../viewer/ZoomPager'
import { openUrl } from '../web/openUrl'
import styles from './ChatMixedMediaViewerWidget.module.css'
import { MediaShimmer } from './MediaShimmer'
import { MediaViewerSheet } from './MediaViewerSheet'
import type { MixedMediaItem } from './MixedMediaItem'
import { ThumbnailStrip } from './ThumbnailStrip'
import { YoutubePlayer } from './YoutubePlayer'

interface Props {
  items: readonly MixedMediaItem[]
  initialIndex: number
  title: string
}

export function ChatMixedMediaViewerWidget({ items, initialIndex, title }: Props) {
  const [index, setIndex] = useState(initialIndex)
  const [drag] = useState(() => new DragToDismiss(() => navigator.pop()))
  const details = items.map(mediaDetails)
  // Requires a valid index, so `items` must not be empty and `initialIndex` must lie within it.
  const { isVideo, url, name, source, sourceUrl } = details[index]!
  const hasSource = Boolean(source || sourceUrl)

  /** Tapping the left third shows the previous item, tapping the rest shows the next one. Wraps around at both ends. */
  const showNeighbor = ({ clientX, currentTarget }: MouseEvent) => {
    // Measures the element that has the handler, not the one tapped inside it, so the thirds refer
    // to the whole picture area. At a width of 390, taps less than 130 from its left edge go back.
    const { left, width } = currentTarget.getBoundingClientRect()
    const isInLeftThird = clientX - left < width / 3
    const step = isInLeftThird ? -1 : 1
    // Adding the length first keeps the remainder from going negative: with five items, going back
    // from 0 gives (0 - 1 + 5) % 5 = 4, and going on from 4 gives 10 % 5 = 0.
    setIndex((index + step + items.length) % items.length)
  }
  // Passed on for images alone, since a video's `url` is just its thumbnail. An empty or missing
  // name leaves the title out.
  const download = () => void downloadMedia('image', { url, ...(name && { title: name }) })
  return (
    <MediaViewerSheet drag={drag} onDownload={isVideo ? undefined : download}>
      {/* biome-ignore lint/a11y: the thumbnails below offer the same to keyboards and screen readers */}
      <div className={styles.pages} onClick={showNeighbor}>
        <ZoomPager
          count={items.length}
          index={index}
          onIndexChange={setIndex}
          isSwipeEnabled={false}
          zoomsOnDoubleTap={false}
          verticalDrag={drag}
        >
          {(page) => <MediaPage media={details[page]!} isCurrent={page === index} isFirst={page === 0} />}
        </ZoomPager>
      </div>
      <TapHigh
        className={styles.source}
        data-unknown={!hasSource || undefined}
        onTap={sourceUrl ? () => openUrl({ url: sourceUrl }) : undefined}
      >
        <CommonSourceImageWidget url={sourceUrl} />
        {source}
        {sourceUrl && <SvgIcon name="ic_source_jump_icon" size={16} />}
      </TapHigh>
      <p className={styles.title}>{title}</p>
      <ThumbnailStrip items={details} index={index} onSelect={setIndex} />
    </MediaViewerSheet>
  )
}

/**
 * The common shape of both kinds. Missing sources and URLs become empty strings, which the viewer
 * treats as absent.
 */
interface MediaDetails {
  isVideo: boolean
  /** The URL of the image, or of the video's thumbnail. */
  url: string
  name: string | undefined
  source: string
  sourceUrl: string
}

function mediaDetails(item: MixedMediaItem): MediaDetails {
  if (item.type === 'image') {
    const { url, title: name, source = '', sourceUrl = '' } = item.image
    return { isVideo: false, url, name, source, sourceUrl }
  }
  // For a video the domain stands in as the source's name, and `originUrl` serves both as the link
  // to open and as the place where the player's id is looked up.
  const { thumbnail = '', title: name, domain = '', originUrl = '' } = item.video
  return { isVideo: true, url: thumbnail, name, source: domain, sourceUrl: originUrl }
}

function MediaPage({
  media,
  isCurrent,
  isFirst,
}: {
  media: MediaDetails
  isCurrent: boolean
  isFirst: boolean
}) {
  const { isVideo, url, sourceUrl } = media
  // Undefined for images, for pages that aren't current and for URLs in which no id is found.
  // Leaving a page therefore changes this value, which triggers the cleanup of the effect below.
  const videoId = isVideo && isCurrent ? youtubeId(sourceUrl) : undefined
  const [isPlayerOpen, setPlayerOpen] = useState(false)

  // Waits, so that no players start while the user flips through the items. The first one also waits for the sheet's
  // opening animation.
  useEffect(() => {
    if (!videoId) return
    // `isFirst` means page 0, wherever the viewer was opened, so returning to that page also takes
    // 1000 ms.
    const timer = setTimeout(() => setPlayerOpen(true), isFirst ? 1000 : 500)
    return () => {
      clearTimeout(timer)
      // Without this reset the state would stay true, and coming back to the page would start the
      // player without the delay.
      setPlayerOpen(false)
    }
  }, [videoId, isFirst])

  const errorImage = (
    <img
      className={styles.failure}
      src={svgUrl(isVideo ? 'news_video_error' : 'report_placeholder')}
      alt=""
    />
  )
  // The picture stays mounted beneath the player. If the player reports that it's unavailable, the
  // play icon returns, and no new timer starts until the page is left and shown again.
  return (
    <Zoomable>
      <NetworkImage url={url} fit="contain" placeholder={<MediaShimmer />} errorView={errorImage} />
      {videoId && isPlayerOpen ? (
        <YoutubePlayer id={videoId} onUnavailable={() => setPlayerOpen(false)} />
      ) : (
        isVideo && <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />
      )}
    </Zoomable>
  )
}
