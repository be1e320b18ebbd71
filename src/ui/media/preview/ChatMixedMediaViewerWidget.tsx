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
import { openWebPage } from '../web/openWebPage'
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
  const found = items.map(mediaDetails)
  const { isVideo, url, name, source, sourceUrl } = found[index]!

  /** The left third leads back, the rest on; both go round. */
  const turn = ({ clientX, currentTarget }: MouseEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    const step = clientX - left < width / 3 ? -1 : 1
    setIndex((index + step + items.length) % items.length)
  }
  const download = () => void downloadMedia('image', { url, ...(name && { title: name }) })
  return (
    <MediaViewerSheet drag={drag} onDownload={isVideo ? undefined : download}>
      {/* biome-ignore lint/a11y: the thumbnails below do the same */}
      <div className={styles.pages} onClick={turn}>
        <ZoomPager
          count={items.length}
          index={index}
          onIndexChange={setIndex}
          isSwipeEnabled={false}
          zoomsOnDoubleTap={false}
          verticalDrag={drag}
        >
          {(page) => <MediaPage found={found[page]!} isCurrent={page === index} isFirst={page === 0} />}
        </ZoomPager>
      </div>
      <TapHigh
        className={styles.source}
        data-unknown={!(source || sourceUrl) || undefined}
        onTap={sourceUrl ? () => openWebPage({ url: sourceUrl }) : undefined}
      >
        <CommonSourceImageWidget url={sourceUrl} />
        {source}
        {sourceUrl && <SvgIcon name="ic_source_jump_icon" size={16} />}
      </TapHigh>
      <p className={styles.title}>{title}</p>
      <ThumbnailStrip items={found} index={index} onSelect={setIndex} />
    </MediaViewerSheet>
  )
}

interface MediaDetails {
  isVideo: boolean
  /** Of the picture, or the still one of the film. */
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
  const { thumbnail = '', title: name, domain = '', originUrl = '' } = item.video
  return { isVideo: true, url: thumbnail, name, source: domain, sourceUrl: originUrl }
}

function MediaPage({
  found,
  isCurrent,
  isFirst,
}: {
  found: MediaDetails
  isCurrent: boolean
  isFirst: boolean
}) {
  const { isVideo, url, sourceUrl } = found
  const film = isVideo && isCurrent ? youtubeId(sourceUrl) : undefined
  const [isPlayed, setPlayed] = useState(false)

  // Who only leafs through starts no players; the first film waits for the sheet to come in as well.
  useEffect(() => {
    if (!film) return
    const timer = setTimeout(() => setPlayed(true), isFirst ? 1000 : 500)
    return () => {
      clearTimeout(timer)
      setPlayed(false)
    }
  }, [film, isFirst])

  const failure = (
    <img
      className={styles.failure}
      src={svgUrl(isVideo ? 'news_video_error' : 'report_placeholder')}
      alt=""
    />
  )
  return (
    <Zoomable>
      <NetworkImage url={url} fit="contain" placeholder={<MediaShimmer />} errorView={failure} />
      {film && isPlayed ? (
        <YoutubePlayer id={film} onUnavailable={() => setPlayed(false)} />
      ) : (
        isVideo && <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />
      )}
    </Zoomable>
  )
}
