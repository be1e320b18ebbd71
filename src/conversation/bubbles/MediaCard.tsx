/*
 * Lays out a card whose size follows from the aspect ratio alone. It loads the image if there is a
 * URL for it, and otherwise takes a thumbnail from the video. When loading fails, the retry tile
 * reports that it is visible, which disables the card's own tap. A retry invalidates the cached
 * image and then remounts the media under a new key.
 */
import { useState } from 'react'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { scaledLength } from '../../ui/look/scaledLength'
import { VideoThumbnailWidget } from '../../ui/media/video/VideoThumbnailWidget'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { ShimmerCacheNetworkImage } from '../../ui/widgets/images/ShimmerCacheNetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './MediaCard.module.css'
import { RetryImageTile } from './RetryImageTile'

interface Props {
  /** The image, or the first frame of the video. */
  imageUrl: string
  /** Undefined for an image. */
  videoUrl?: string | undefined
  /** Width divided by height. Known before anything has loaded, to avoid layout shifts. */
  aspectRatio: number
  title: string
  onTap: () => void
}

const maxSideLength = 180

/** A generated image or video above its title. */
export function MediaCard({ imageUrl, videoUrl, aspectRatio, title, onTap }: Props) {
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  // The longer side is 180: a ratio of 2 gives 180 by 90, and 0.5 gives 90 by 180.
  const width = maxSideLength * Math.min(1, aspectRatio)
  const height = maxSideLength / Math.max(1, aspectRatio)
  const retry = async () => {
    // Must finish before the new key remounts the media, or the new load could meet the entry that
    // is being dropped.
    await fileCache.invalidate(imageUrl)
    setAttempt(attempt + 1)
  }
  // The state setter keeps its identity between renders, so the tile's effect, which depends on
  // it, runs on mount and cleans up on unmount. That cleanup sets the flag back to false.
  const errorView = <RetryImageTile onRetry={() => void retry()} onVisibleChange={setHasFailed} />
  const size = { width, height }
  return (
    <div className={styles.card} style={{ width: scaledLength(width) }}>
      <TapHigh
        key={attempt}
        className={styles.media}
        style={{ height: scaledLength(height) }}
        onTap={hasFailed ? undefined : onTap}
        aria-label={title || (videoUrl ? S.current.video : S.current.image)}
      >
        {imageUrl || !videoUrl ? (
          <ShimmerCacheNetworkImage url={imageUrl} errorView={errorView} {...size} />
        ) : (
          <VideoThumbnailWidget
            url={videoUrl}
            placeholder={<BuildShimmerContainer {...size} />}
            errorWidget={errorView}
            maxWidth={1024}
            maxHeight={1024 / aspectRatio}
            {...size}
          />
        )}
        {videoUrl && <img className={styles.play} src={svgUrl('ic_design_video')} alt="" />}
      </TapHigh>
      <p className={styles.title} dir="auto">
        {title}
      </p>
    </div>
  )
}

/** Limits extreme ratios, and returns 1 if the size is missing or invalid. */
export const getAspectRatio = ({
  width = 0,
  height = 0,
}: {
  /**
   * The default of 0 fails the check above zero, so a missing side gives 1. A size of 1000 by 100
   * has a ratio of 10, which is capped at 4.
   */
  width?: number
  height?: number
} = {}): number => (width > 0 && height > 0 ? Math.min(4, Math.max(0.25, width / height)) : 1)
