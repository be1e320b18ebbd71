import { useState } from 'react'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { units } from '../../ui/look/units'
import { VideoThumbnailWidget } from '../../ui/media/video/VideoThumbnailWidget'
import { picture } from '../../ui/pictures/picture'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { ShimmerCacheNetworkImage } from '../../ui/widgets/images/ShimmerCacheNetworkImage'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './MediaCard.module.css'
import { RetryTile } from './RetryTile'

interface Props {
  /** Of the picture, or the first one of the film. */
  image: string
  /** Absent for a picture. */
  film?: string | undefined
  /** Width by height; known before anything has loaded, so that nothing moves when it has. */
  ratio: number
  title: string
  onTap: () => void
}

const longestSide = 180

/** A picture or film that was made for the group, over its title. */
export function MediaCard({ image, film, ratio, title, onTap }: Props) {
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setHasFailed] = useState(false)
  const width = longestSide * Math.min(1, ratio)
  const height = longestSide / Math.max(1, ratio)
  const retry = async () => {
    await fileCache.forget(image)
    setAttempt(attempt + 1)
  }
  const errorView = <RetryTile onRetry={() => void retry()} onShown={setHasFailed} />
  const size = { width, height }
  return (
    <div className={styles.card} style={{ width: units(width) }}>
      <TapHigh
        key={attempt}
        className={styles.media}
        style={{ height: units(height) }}
        onTap={hasFailed ? undefined : onTap}
        aria-label={title || (film ? S.current.video : S.current.image)}
      >
        {image || !film ? (
          <ShimmerCacheNetworkImage url={image} errorView={errorView} {...size} />
        ) : (
          <VideoThumbnailWidget
            url={film}
            placeholder={<BuildShimmerContainer {...size} />}
            errorWidget={errorView}
            maxWidth={1024}
            maxHeight={1024 / ratio}
            {...size}
          />
        )}
        {film && <img className={styles.play} src={picture('ic_design_video')} alt="" />}
      </TapHigh>
      <p className={styles.title} dir="auto">
        {title}
      </p>
    </div>
  )
}

/** Missing or senseless sizes make a square. */
export const ratioOf = ({ width = 0, height = 0 }: { width?: number; height?: number } = {}): number =>
  width > 0 && height > 0 ? Math.min(4, Math.max(0.25, width / height)) : 1
