/*
 * Plays the video of the visible item and shows a cover, a spinner or a retry view around it. One
 * effect owns the player from creation to disposal and reruns when the url, the visibility, the
 * attempt or the route changes. A retry just raises the attempt, so the old player is disposed of
 * before a new one starts. The stalled position is kept in a ref, because it has to outlive that
 * change.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { onPageHidden } from '../../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../../core/navigator/useOwnRoute'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { LoopingVideoPlayer } from '../../../platform/media/LoopingVideoPlayer'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { LoadFailure } from '../../widgets/LoadFailure'
import { Spinner } from '../../widgets/Spinner'
import { TapHigh } from '../../widgets/TapHigh'
import { type ItemActions, PreviewActions } from './PreviewActions'
import styles from './VideoPreviewWidget.module.css'

interface Props {
  item: MediaItem
  /** True for the visible item. Only that one has a player. */
  isCurrent: boolean
  actions: ItemActions
}

/** A video with a cover image until it plays. A tap pauses and resumes it. */
export const VideoPreviewWidget = observer(function VideoPreviewWidget({ item, isCurrent, actions }: Props) {
  const { url, cover } = item
  const page = useOwnRoute()
  const container = useRef<HTMLDivElement>(null)
  const player = useRef<LoopingVideoPlayer>(undefined)
  const [state, setState] = useState<'loading' | 'ready' | 'failed'>('loading')
  const [isPlaying, setPlaying] = useState(true)
  const [attempt, setAttempt] = useState(0)
  /** Position in seconds at which the video stalled. The next attempt resumes there. */
  const stalledAt = useRef(0)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `attempt` triggers a retry
  useEffect(() => {
    // Items that aren't visible stay in the loading state, with their cover and spinner.
    if (!isCurrent) return
    const controller = new LoopingVideoPlayer()
    player.current = controller
    controller.element.style.objectFit = 'contain'
    // The player's element is added by hand, so React doesn't know it. The container is therefore
    // always rendered, and merely hidden until the video is ready.
    container.current!.append(controller.element)
    let isActive = true
    let isPaused = false
    const start = async () => {
      await controller.setSource(url)
      // The effect may have been cleaned up while the source was loading, and its player is
      // disposed of by then.
      if (!isActive) return
      controller.element.currentTime = stalledAt.current
      stalledAt.current = 0
      controller.onStalled(() => {
        // A video that stalls at 12.5 seconds stores 12.5, and the next attempt seeks there. The
        // position is cleared only after a successful load, so a retry that fails to load doesn't
        // lose it.
        stalledAt.current = controller.element.currentTime
        controller.pause()
        setState('failed')
      })
      setState('ready')
      // If the page was hidden during loading, the video becomes ready but waits for a tap.
      if (!isPaused) await controller.play()
    }
    // Catches a failed load as well as a refused play. Errors of a player that has been replaced
    // are ignored.
    start().catch(() => isActive && setState('failed'))
    // The video stays paused when the user comes back.
    const stopObserving = onPageHidden(page, () => {
      isPaused = true
      controller.pause()
      setPlaying(false)
    })
    // Resets both states for the next run, which starts out loading and intends to play.
    return () => {
      isActive = false
      stopObserving()
      controller.dispose()
      setState('loading')
      setPlaying(true)
    }
  }, [url, isCurrent, attempt, page])

  // Flips isPlaying at once, without waiting for play to succeed. If it fails, the retry view
  // takes over, and the cleanup before the next attempt sets isPlaying back to true.
  const togglePlayback = () => {
    if (isPlaying) player.current?.pause()
    else void player.current?.play().catch(() => setState('failed'))
    setPlaying(!isPlaying)
  }
  const spinner = <Spinner size={40} />
  return (
    <>
      <TapHigh
        className={styles.video}
        onTap={state === 'ready' ? togglePlayback : undefined}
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
        <div ref={container} className={state === 'ready' ? styles.player : styles.hidden} />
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
