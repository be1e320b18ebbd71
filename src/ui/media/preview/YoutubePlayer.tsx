import { useEffect, useRef, useState } from 'react'
import { useOwnRoute } from '../../../core/navigator/useOwnRoute'
import { followSight } from '../../../core/navigator/whileInSight'
import { followYoutube, playYoutube, type YoutubeState, youtubePlayer } from '../../../platform/media/youtube'
import { Spinner } from '../../widgets/Spinner'
import styles from './YoutubePlayer.module.css'

interface Props {
  id: string
  /** Its site can't be reached. */
  onGone: () => void
}

const longestWait = 10_000

/** Plays a film where it was found, over its still picture. Fingers belong to the viewer around it. */
export function YoutubePlayer({ id, onGone }: Props) {
  const frame = useRef<HTMLIFrameElement>(null)
  const [state, setState] = useState<YoutubeState>()
  useEffect(() => followYoutube(frame.current!, setState), [])
  const page = useOwnRoute()
  // It has no button to go on with. One that begins beneath another page halts then.
  useEffect(() => {
    if (state) return followSight(page, (isInSight) => playYoutube(frame.current!, isInSight))
  }, [page, state])
  const latest = useRef(onGone)
  latest.current = onGone
  const isHere = state !== undefined
  useEffect(() => {
    if (isHere) return
    const timer = setTimeout(() => latest.current(), longestWait)
    return () => clearTimeout(timer)
  }, [isHere])

  return (
    <div className={styles.player}>
      <iframe
        ref={frame}
        className={isHere ? styles.shown : undefined}
        src={youtubePlayer(id)}
        title={id}
        allow="autoplay; encrypted-media"
        referrerPolicy="strict-origin-when-cross-origin"
        sandbox="allow-scripts allow-same-origin allow-presentation"
      />
      {(!isHere || state === 'ready') && <Spinner size={35} />}
    </div>
  )
}
