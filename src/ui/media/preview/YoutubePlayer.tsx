import { useEffect, useRef, useState } from 'react'
import { observePageVisibility } from '../../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../../core/navigator/useOwnRoute'
import {
  loopingYoutubeUrl,
  observeYoutubePlayer,
  setYoutubePlaying,
  type YoutubeState,
} from '../../../platform/media/youtube'
import { Spinner } from '../../widgets/Spinner'
import styles from './YoutubePlayer.module.css'

interface Props {
  id: string
  /** Called if the player doesn't load in time. */
  onUnavailable: () => void
}

const loadTimeout = 10_000

/** Plays a YouTube video on top of its thumbnail. Ignores touch, so that gestures reach the viewer around it. */
export function YoutubePlayer({ id, onUnavailable }: Props) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [state, setState] = useState<YoutubeState>()
  useEffect(() => observeYoutubePlayer(frame.current!, setState), [])
  const page = useOwnRoute()
  // Pauses while the page is covered, and resumes afterwards, as the player has no controls. Depends on `state` to also
  // pause a video that starts on a covered page.
  useEffect(() => {
    if (state) return observePageVisibility(page, (isVisible) => setYoutubePlaying(frame.current!, isVisible))
  }, [page, state])
  const latest = useRef(onUnavailable)
  latest.current = onUnavailable
  const isLoaded = state !== undefined
  useEffect(() => {
    if (isLoaded) return
    const timer = setTimeout(() => latest.current(), loadTimeout)
    return () => clearTimeout(timer)
  }, [isLoaded])

  const isWaiting = !isLoaded || state === 'ready'
  return (
    <div className={styles.player}>
      <iframe
        ref={frame}
        className={isLoaded ? styles.shown : undefined}
        src={loopingYoutubeUrl(id)}
        title={id}
        allow="autoplay; encrypted-media"
        referrerPolicy="strict-origin-when-cross-origin"
        sandbox="allow-scripts allow-same-origin allow-presentation"
      />
      {isWaiting && <Spinner size={35} />}
    </div>
  )
}
