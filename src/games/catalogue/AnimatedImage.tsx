import { useEffect, useRef, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { useShouldAnimate } from '../../ui/screen/useShouldAnimate'
import { whenIdleAndNotScrolling } from '../../ui/screen/whenIdleAndNotScrolling'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import styles from './AnimatedImage.module.css'

/** So often a film plays whenever somebody comes. Then it rests, and the phone with it. */
const maxPlayCount = 3

export const isVideoUrl = (url: string): boolean => /\.(mp4|webm)([?#]|$)/i.test(url)

/** Lies over a card's still picture and moves while somebody may look at it: a film, or an animated picture. */
export function AnimatedImage({ url }: { url: string }) {
  const place = useRef<HTMLSpanElement>(null)
  const isWatched = useShouldAnimate(place)
  return (
    <span ref={place} className={styles.picture} data-watched={isWatched || undefined}>
      {isVideoUrl(url) ? (
        <MutedVideo url={url} isPlaying={isWatched} />
      ) : (
        <NetworkImage url={url} placeholder={null} />
      )}
    </span>
  )
}

/** A phone that saves its battery refuses. */
const tryPlay = (film: HTMLVideoElement) => void film.play().catch(() => {})

function MutedVideo({ url, isPlaying }: { url: string; isPlaying: boolean }) {
  const film = useRef<HTMLVideoElement>(null)
  const [source, setSource] = useState<string>()
  const [isShown, setShown] = useState(false)
  const played = useRef(0)

  useEffect(() => {
    if (!isPlaying || source) return
    const loading = new AbortController()
    const { signal } = loading
    const stop = whenIdleAndNotScrolling(() => {
      // The still picture does without it, too.
      fileCache.fetchVideo(url, signal).then(
        (film) => signal.aborted || setSource(URL.createObjectURL(film)),
        () => {},
      )
    })
    // Whatever lies on top now needs the line.
    return () => {
      loading.abort()
      stop()
    }
  }, [url, isPlaying, source])

  useEffect(() => {
    if (source) return () => URL.revokeObjectURL(source)
  }, [source])

  useEffect(() => {
    if (!source) return
    played.current = 0
    if (isPlaying) tryPlay(film.current!)
    else film.current!.pause()
  }, [source, isPlaying])

  useEffect(() => {
    const player = film.current!
    // A phone has only so many decoders.
    return () => {
      player.removeAttribute('src')
      player.load()
    }
  }, [])

  return (
    <video
      ref={film}
      src={source}
      data-shown={isShown || undefined}
      muted
      playsInline
      disableRemotePlayback
      disablePictureInPicture
      aria-hidden
      onPlaying={() => setShown(true)}
      onEnded={() => ++played.current < maxPlayCount && tryPlay(film.current!)}
      onError={() => void fileCache.invalidate(url)}
    />
  )
}
