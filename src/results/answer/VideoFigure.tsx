/*
 * Plays one video in a frame that is there from the start, while the video element itself is added
 * only when the frame comes near the viewport. Leaving the page pauses it. After an error, a
 * message with a retry button takes its place.
 */
import { useEffect, useRef, useState } from 'react'
import { onPageHidden } from '../../core/navigator/trackVisibleTime'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import type { MarkdownImage } from '../../ui/markdown/MarkdownComponents'
import { whenNearViewport } from '../../ui/screen/whenNearViewport'
import { LoadFailure } from '../../ui/widgets/LoadFailure'
import styles from './ImageGroup.module.css'

/** Shows the first frame until the user plays the video. */
export function VideoFigure({ video: { url, altText, caption } }: { video: MarkdownImage }) {
  const page = useOwnRoute()
  const frame = useRef<HTMLElement>(null)
  const player = useRef<HTMLVideoElement>(null)
  // Doesn't go back to false, so scrolling away doesn't remove a video that is playing.
  const [isNear, setNear] = useState(false)
  // An error removes the video element. A retry mounts a new one, which loads the URL again.
  const [hasFailed, setFailed] = useState(false)
  // The observed element is the figure, because the video doesn't exist yet. The returned function
  // ends the observation on unmount.
  useEffect(() => whenNearViewport(frame.current!, () => setNear(true)), [])
  // Without a video both sides are null and nothing happens. Where the browser lacks
  // picture-in-picture, the left side is undefined, and `?.` covers a missing player.
  useEffect(
    () =>
      onPageHidden(page, () => {
        // In picture-in-picture mode, the video stays visible.
        if (document.pictureInPictureElement !== player.current) player.current?.pause()
      }),
    [page],
  )
  return (
    <figure ref={frame} className={styles.figure}>
      <div className={`${styles.place} ${styles.video}`}>
        {hasFailed ? (
          <LoadFailure onRetry={() => setFailed(false)} />
        ) : (
          isNear && (
            // biome-ignore lint/a11y/useMediaCaption: there are no captions
            <video
              ref={player}
              // Seeks to the first frame, because some phones show nothing otherwise.
              src={`${url}#t=0.001`}
              aria-label={altText}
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
