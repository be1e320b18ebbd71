import { useEffect, useRef, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useShouldAnimate } from '../../ui/screen/useShouldAnimate'
import { whenIdleAndNotScrolling } from '../../ui/screen/whenIdleAndNotScrolling'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import styles from './AnimatedImage.module.css'

/** How often a video plays each time it scrolls into view. Then it stops, to save battery. */
const maxPlayCount = 3

export const isVideoUrl = (url: string): boolean => /\.(mp4|webm)([?#]|$)/i.test(url)

/** A video or animated image on top of a card's still image. Only plays while it's visible. */
export function AnimatedImage({ url }: { url: string }) {
  const container = useRef<HTMLSpanElement>(null)
  const isVisible = useShouldAnimate(container)
  return (
    <span ref={container} className={styles.image} data-watched={isVisible || undefined}>
      {isVideoUrl(url) ? (
        <MutedVideo url={url} isPlaying={isVisible} />
      ) : (
        <NetworkImage url={url} placeholder={null} />
      )}
    </span>
  )
}

/** Browsers may refuse to autoplay in battery saver mode. */
const tryPlay = (element: HTMLVideoElement) => void element.play().catch(() => {})

function MutedVideo({ url, isPlaying }: { url: string; isPlaying: boolean }) {
  const element = useRef<HTMLVideoElement>(null)
  const [source, setSource] = useState<string>()
  const [isShown, setShown] = useState(false)
  const playCount = useRef(0)

  useEffect(() => {
    if (!isPlaying || source) return
    const abortController = new AbortController()
    const { signal } = abortController
    const cancel = whenIdleAndNotScrolling(() => {
      // If loading fails, the still image stays visible.
      fileCache.fetchSmallVideo(url, signal).then(
        (video) => signal.aborted || setSource(URL.createObjectURL(video)),
        () => {},
      )
    })
    // Leave the bandwidth to the page that the user is looking at now.
    return () => {
      abortController.abort()
      cancel()
    }
  }, [url, isPlaying, source])

  useEffect(() => {
    if (source) return () => URL.revokeObjectURL(source)
  }, [source])

  useEffect(() => {
    if (!source) return
    playCount.current = 0
    if (isPlaying) tryPlay(element.current!)
    else element.current!.pause()
  }, [source, isPlaying])

  useEffect(() => {
    const video = element.current!
    // Release the video decoder, because phones only have a few.
    return () => {
      video.removeAttribute('src')
      video.load()
    }
  }, [])

  return (
    <video
      ref={element}
      src={source}
      data-shown={isShown || undefined}
      muted
      playsInline
      disableRemotePlayback
      disablePictureInPicture
      aria-hidden
      onPlaying={() => setShown(true)}
      onEnded={() => ++playCount.current < maxPlayCount && tryPlay(element.current!)}
      onError={() => void fileCache.invalidate(url)}
    />
  )
}
