import { type ReactNode, useEffect, useState } from 'react'
import { VideoThumbnailGenerator } from '../../../platform/media/VideoThumbnailGenerator'
import { scaledLength } from '../../look/scaledLength'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'

interface Props {
  url: string
  width?: number
  height?: number
  /** Of the picture that is made; the shown size, unless given. */
  maxWidth?: number
  maxHeight?: number
  fit?: 'cover' | 'contain' | 'fill'
  placeholder: ReactNode
  errorWidget: ReactNode
  /** Of the JPEG, from 0 to 100. */
  quality?: number
}

/** The first picture of a film. */
export function VideoThumbnailWidget(props: Props) {
  return <VideoThumbnail key={`${props.quality} ${props.url}`} {...props} />
}

function VideoThumbnail({ url, width, height, fit = 'cover', placeholder, errorWidget, ...wanted }: Props) {
  const [picture, setPicture] = useState<string>()
  const [state, setState] = useState<'loading' | 'made' | 'unreadable' | 'failed'>('loading')
  const [attempt, setAttempt] = useState(0)
  const { quality = 75 } = wanted
  const maxWidth = Math.trunc(wanted.maxWidth ?? width ?? 300)
  const maxHeight = Math.trunc(wanted.maxHeight ?? height ?? 200)

  useRetryWhenOnline(state === 'failed' ? () => setAttempt((count) => count + 1) : undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt makes it again
  useEffect(() => {
    let isWanted = true
    void VideoThumbnailGenerator.generateThumbnail(url, { maxWidth, maxHeight, quality }).then((picture) => {
      if (!isWanted) return
      setPicture(picture)
      setState(picture ? 'made' : 'unreadable')
    })
    return () => {
      isWanted = false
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
  if (picture) return <img src={picture} alt="" draggable={false} style={style} />
  // Its host lets it be shown but not read: then the film itself stands still on its first picture.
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
