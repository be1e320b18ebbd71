import { useEffect, useRef, useState } from 'react'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { whenCovered } from '../../core/navigator/whileInSight'
import type { MarkdownPicture } from '../../ui/markdown/MarkdownParts'
import { whenNear } from '../../ui/screen/whenNear'
import { ContentFailure } from '../../ui/widgets/ContentFailure'
import styles from './PictureGroup.module.css'

/** Stands on its first picture until somebody plays it. */
export function Film({ film: { url, text, caption } }: { film: MarkdownPicture }) {
  const page = useOwnRoute()
  const frame = useRef<HTMLElement>(null)
  const player = useRef<HTMLVideoElement>(null)
  const [isNear, setNear] = useState(false)
  const [hasFailed, setFailed] = useState(false)
  useEffect(() => whenNear(frame.current!, () => setNear(true)), [])
  useEffect(
    () =>
      whenCovered(page, () => {
        // In a window of its own nothing covers it.
        if (document.pictureInPictureElement !== player.current) player.current?.pause()
      }),
    [page],
  )
  return (
    <figure ref={frame} className={styles.figure}>
      <div className={`${styles.place} ${styles.film}`}>
        {hasFailed ? (
          <ContentFailure onRetry={() => setFailed(false)} />
        ) : (
          isNear && (
            // biome-ignore lint/a11y/useMediaCaption: nobody has written any
            <video
              ref={player}
              // Up to its first picture: without it some phones show none.
              src={`${url}#t=0.001`}
              aria-label={text}
              preload="metadata"
              controls
              controlsList="nodownload noplaybackrate"
              playsInline
              onError={() => setFailed(true)}
            />
          )
        )}
      </div>
      {caption && <figcaption>{caption}</figcaption>}
    </figure>
  )
}
