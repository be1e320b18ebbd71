import { useEffect, useRef, useState } from 'react'
import { observePageVisibility } from '../../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../../core/navigator/useOwnRoute'
import {
  observeYoutubePlayer,
  setYoutubePlaying,
  type YoutubeState,
  youtubeEmbedUrl,
} from '../../../platform/media/youtube'
import { Spinner } from '../../widgets/Spinner'
import styles from './YoutubePlayer.module.css'

interface Props {
  id: string
  /** Its site can't be reached. */
  onUnavailable: () => void
}

const loadTimeout = 10_000

/** Plays a film where it was found, over its still picture. Fingers belong to the viewer around it. */
export function YoutubePlayer({ id, onUnavailable }: Props) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [state, setState] = useState<YoutubeState>()
  useEffect(() => observeYoutubePlayer(frame.current!, setState), [])
  const page = useOwnRoute()
  // It has no button to go on with. One that begins beneath another page halts then.
  useEffect(() => {
    if (state) return observePageVisibility(page, (isInSight) => setYoutubePlaying(frame.current!, isInSight))
  }, [page, state])
  const latest = useRef(onUnavailable)
  latest.current = onUnavailable
  const isHere = state !== undefined
  useEffect(() => {
    if (isHere) return
    const timer = setTimeout(() => latest.current(), loadTimeout)
    return () => clearTimeout(timer)
  }, [isHere])

  return (
    <div className={styles.player}>
      <iframe
        ref={frame}
        className={isHere ? styles.shown : undefined}
        src={youtubeEmbedUrl(id)}
        title={id}
        allow="autoplay; encrypted-media"
        referrerPolicy="strict-origin-when-cross-origin"
        sandbox="allow-scripts allow-same-origin allow-presentation"
      />
      {(!isHere || state === 'ready') && <Spinner size={35} />}
    </div>
  )
}
