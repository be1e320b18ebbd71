import { type MouseEvent, useEffect, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { youtubeId } from '../../../platform/media/youtube'
import { picture } from '../../pictures/picture'
import { CommonSourceImageWidget } from '../../widgets/images/CommonSourceImageWidget'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { PictureIcon } from '../../widgets/PictureIcon'
import { TapHigh } from '../../widgets/TapHigh'
import { downloadMedia } from '../download/downloadMedia'
import { DragAway } from '../viewer/DragAway'
import { Zoomed, ZoomPager } from '../viewer/ZoomPager'
import { openWebPage } from '../web/openWebPage'
import styles from './ChatMixedMediaViewerWidget.module.css'
import { FoundShimmer } from './FoundShimmer'
import type { MixedMediaItem } from './MixedMediaItem'
import { ThumbnailStrip } from './ThumbnailStrip'
import { ViewerSheet } from './ViewerSheet'
import { YoutubePlayer } from './YoutubePlayer'

interface Props {
  items: readonly MixedMediaItem[]
  initialIndex: number
  title: string
}

export function ChatMixedMediaViewerWidget({ items, initialIndex, title }: Props) {
  const [index, setIndex] = useState(initialIndex)
  const [drag] = useState(() => new DragAway(() => navigator.pop()))
  const found = items.map(detailsOf)
  const { isFilm, url, name, source, sourceUrl } = found[index]!

  /** The left third leads back, the rest on; both go round. */
  const turn = ({ clientX, currentTarget }: MouseEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect()
    const step = clientX - left < width / 3 ? -1 : 1
    setIndex((index + step + items.length) % items.length)
  }
  const download = () => void downloadMedia('image', { url, ...(name && { title: name }) })
  return (
    <ViewerSheet drag={drag} onDownload={isFilm ? undefined : download}>
      {/* biome-ignore lint/a11y: the thumbnails below do the same */}
      <div className={styles.pages} onClick={turn}>
        <ZoomPager
          count={items.length}
          index={index}
          onIndexChange={setIndex}
          canTurn={false}
          growsOnDoubleTap={false}
          drag={drag}
        >
          {(page) => <FoundPage found={found[page]!} isCurrent={page === index} isFirst={page === 0} />}
        </ZoomPager>
      </div>
      <TapHigh
        className={styles.source}
        data-unknown={!(source || sourceUrl) || undefined}
        onTap={sourceUrl ? () => openWebPage({ url: sourceUrl }) : undefined}
      >
        <CommonSourceImageWidget url={sourceUrl} />
        {source}
        {sourceUrl && <PictureIcon name="ic_source_jump_icon" size={16} />}
      </TapHigh>
      <p className={styles.title}>{title}</p>
      <ThumbnailStrip items={found} index={index} onPick={setIndex} />
    </ViewerSheet>
  )
}

interface Found {
  isFilm: boolean
  /** Of the picture, or the still one of the film. */
  url: string
  name: string | undefined
  source: string
  sourceUrl: string
}

function detailsOf(item: MixedMediaItem): Found {
  if (item.type === 'image') {
    const { url, title: name, source = '', sourceUrl = '' } = item.image
    return { isFilm: false, url, name, source, sourceUrl }
  }
  const { thumbnail = '', title: name, domain = '', originUrl = '' } = item.video
  return { isFilm: true, url: thumbnail, name, source: domain, sourceUrl: originUrl }
}

function FoundPage({ found, isCurrent, isFirst }: { found: Found; isCurrent: boolean; isFirst: boolean }) {
  const { isFilm, url, sourceUrl } = found
  const film = isFilm && isCurrent ? youtubeId(sourceUrl) : undefined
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
      src={picture(isFilm ? 'news_video_error' : 'report_placeholder')}
      alt=""
    />
  )
  return (
    <Zoomed>
      <NetworkImage url={url} fit="contain" placeholder={<FoundShimmer />} errorView={failure} />
      {film && isPlayed ? (
        <YoutubePlayer id={film} onGone={() => setPlayed(false)} />
      ) : (
        isFilm && <img className={styles.play} src={picture('ic_design_video')} alt="" />
      )}
    </Zoomed>
  )
}
