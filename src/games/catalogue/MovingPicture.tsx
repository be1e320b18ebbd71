import { useEffect, useRef, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { useIsWatched } from '../../ui/widgets/useIsWatched'
import { whenAtRest } from '../../ui/widgets/whenAtRest'
import styles from './MovingPicture.module.css'

/** Lies over a card's still picture and moves while somebody may look at it: a film, or an animated picture. */
export function MovingPicture({ url }: { url: string }) {
  const place = useRef<HTMLSpanElement>(null)
  const isWatched = useIsWatched(place)
  const isFilm = /\.(mp4|webm)([?#]|$)/i.test(url)
  return (
    <span ref={place} className={styles.picture} data-watched={isWatched || undefined}>
      {isFilm ? <Film url={url} isPlaying={isWatched} /> : <NetworkImage url={url} placeholder={null} />}
    </span>
  )
}

function Film({ url, isPlaying }: { url: string; isPlaying: boolean }) {
  const film = useRef<HTMLVideoElement>(null)
  const [source, setSource] = useState<string>()
  const [isShown, setShown] = useState(false)

  useEffect(() => {
    if (!isPlaying || source) return
    let isWanted = true
    const stop = whenAtRest(() => {
      // The still picture does without it, too.
      fileCache.url(url).then(
        (source) => isWanted && setSource(source),
        () => {},
      )
    })
    return () => {
      isWanted = false
      stop()
    }
  }, [url, isPlaying, source])

  useEffect(() => {
    if (!source) return
    // A phone that saves its battery refuses.
    if (isPlaying) film.current!.play().catch(() => {})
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
      loop
      playsInline
      disableRemotePlayback
      disablePictureInPicture
      aria-hidden
      onPlaying={() => setShown(true)}
      onError={() => void fileCache.forget(url)}
    />
  )
}
