import { type ReactNode, useEffect, useState } from 'react'
import { VideoThumbnailGenerator } from '../../../platform/media/VideoThumbnailGenerator'
import { scaledLength } from '../../look/scaledLength'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'

interface Props {
  url: string
  width?: number
  height?: number
  /** Maximum size of the generated image. Defaults to the displayed size. */
  maxWidth?: number
  maxHeight?: number
  fit?: 'cover' | 'contain' | 'fill'
  placeholder: ReactNode
  errorWidget: ReactNode
  /** JPEG quality from 0 to 100. */
  quality?: number
}

/** Shows the first frame of a video. */
export function VideoThumbnailWidget(props: Props) {
  return <VideoThumbnail key={`${props.quality} ${props.url}`} {...props} />
}

function VideoThumbnail({
  url,
  width,
  height,
  fit = 'cover',
  placeholder,
  errorWidget,
  ...imageOptions
}: Props) {
  const [thumbnailUrl, setThumbnailUrl] = useState<string>()
  const [state, setState] = useState<'loading' | 'made' | 'unreadable' | 'failed'>('loading')
  const [attempt, setAttempt] = useState(0)
  const { quality = 75 } = imageOptions
  const maxWidth = Math.trunc(imageOptions.maxWidth ?? width ?? 300)
  const maxHeight = Math.trunc(imageOptions.maxHeight ?? height ?? 200)

  useRetryWhenOnline(state === 'failed' ? () => setAttempt((count) => count + 1) : undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `attempt` triggers a retry
  useEffect(() => {
    let isActive = true
    void VideoThumbnailGenerator.generateThumbnail(url, { maxWidth, maxHeight, quality }).then((url) => {
      if (!isActive) return
      setThumbnailUrl(url)
      setState(url ? 'made' : 'unreadable')
    })
    return () => {
      isActive = false
    }
  }, [url, maxWidth, maxHeight, quality, attempt])

  const style = {
    display: 'block',
    width: width === undefined ? '100%' : scaledLength(width),
    height: height === undefined ? '100%' : scaledLength(height),
    objectFit: fit,
  }
  if (state === 'loading') return placeholder
  if (state === 'failed') return errorWidget
  if (thumbnailUrl) return <img src={thumbnailUrl} alt="" draggable={false} style={style} />
  // The host allows playing the video but not reading it (CORS). Show the video itself, paused on its first frame.
  return (
    <video
      src={`${url}#t=0.001`}
      preload="metadata"
      muted
      playsInline
      style={style}
      onError={() => setState('failed')}
    />
  )
}
