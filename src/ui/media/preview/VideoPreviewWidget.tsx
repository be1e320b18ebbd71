import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { onPageHidden } from '../../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../../core/navigator/useOwnRoute'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { VideoPlayerController } from '../../../platform/media/VideoPlayerController'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { LoadFailure } from '../../widgets/LoadFailure'
import { Spinner } from '../../widgets/Spinner'
import { TapHigh } from '../../widgets/TapHigh'
import { type ItemActions, PreviewActions } from './PreviewActions'
import styles from './VideoPreviewWidget.module.css'

interface Props {
  item: MediaItem
  /** It is in sight: only then it has a player. */
  isCurrent: boolean
  actions: ItemActions
}

/** One film: its still picture until it plays. A tap halts it and lets it go on. */
export const VideoPreviewWidget = observer(function VideoPreviewWidget({ item, isCurrent, actions }: Props) {
  const { url, cover } = item
  const page = useOwnRoute()
  const place = useRef<HTMLDivElement>(null)
  const player = useRef<VideoPlayerController>(undefined)
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>('loading')
  const [isPlaying, setPlaying] = useState(true)
  const [attempt, setAttempt] = useState(0)
  /** Where the line broke, in seconds: the next attempt goes on there. */
  const brokenAt = useRef(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt takes another player
  useEffect(() => {
    if (!isCurrent) return
    const film = new VideoPlayerController()
    player.current = film
    film.element.style.objectFit = 'contain'
    place.current!.append(film.element)
    let isWanted = true
    let isHalted = false
    const start = async () => {
      await film.setSource(url)
      if (!isWanted) return
      film.element.currentTime = brokenAt.current
      brokenAt.current = 0
      film.onStalled(() => {
        brokenAt.current = film.element.currentTime
        film.pause()
        setState('failed')
      })
      setState('ready')
      if (!isHalted) await film.play()
    }
    start().catch(() => isWanted && setState('failed'))
    // Who comes back finds the film halted, where it was.
    const stopFollowing = onPageHidden(page, () => {
      isHalted = true
      film.pause()
      setPlaying(false)
    })
    return () => {
      isWanted = false
      stopFollowing()
      film.dispose()
      setState('loading')
      setPlaying(true)
    }
  }, [url, isCurrent, attempt, page])

  const toggle = () => {
    if (isPlaying) player.current?.pause()
    else void player.current?.play().catch(() => setState('failed'))
    setPlaying(!isPlaying)
  }
  const spinner = <Spinner size={40} />
  return (
    <>
      <TapHigh
        className={styles.film}
        onTap={state === 'ready' ? toggle : undefined}
        aria-label={S.current.play}
        aria-pressed={isPlaying}
      >
        {state === 'loading' && (
          <>
            {cover && <NetworkImage url={cover} fit="contain" placeholder={null} />}
            <span className={styles.waiting}>{spinner}</span>
          </>
        )}
        {state === 'failed' && <LoadFailure onRetry={() => setAttempt(attempt + 1)} />}
        <div ref={place} className={state === 'ready' ? styles.player : styles.hidden} />
        {state === 'ready' && !isPlaying && (
          <svg className={styles.play} viewBox="0 0 30 30" aria-hidden>
            <path d="M8 4.5v21l18-10.5z" />
          </svg>
        )}
      </TapHigh>
      <PreviewActions actions={actions} />
    </>
  )
})
