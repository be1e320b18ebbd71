/*
 * Loads one image when its place comes near the viewport, and swaps the placeholder for it once
 * it's decoded. The effect starts both the download and a stall timer, which each sign of progress
 * restarts. If the timer runs out, the figure disappears but the download goes on, and its result
 * brings the figure back.
 */
import { useEffect, useRef, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import type { MarkdownImage } from '../../ui/markdown/MarkdownComponents'
import { whenNearViewport } from '../../ui/screen/whenNearViewport'
import { Spinner } from '../../ui/widgets/Spinner'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ImageGroup.module.css'

interface Props {
  image: MarkdownImage
  onTap: () => void
  onError: () => void
}

/** Hides the placeholder if the download stalls for this long, in ms. */
const stallTimeout = 5000

/** A single image in its own aspect ratio. If it loads slowly, it takes up no space until it's complete. */
export function SingleImage({ image: { url, altText, caption }, onTap, onError }: Props) {
  const frame = useRef<HTMLElement>(null)
  // Set only after decoding, so the final size is known when the image replaces the placeholder.
  const [image, setImage] = useState<{ source: string; ratio: number }>()
  const [isLoading, setLoading] = useState(false)
  const [hasStalled, setStalled] = useState(false)
  // Keeps the latest callback out of the effect's dependencies. Otherwise each new function from
  // the parent would start the loading again.
  const latestOnError = useRef(onError)
  latestOnError.current = onError

  useEffect(() => {
    let isCurrent = true
    let timer: ReturnType<typeof setTimeout>
    const cancel = whenNearViewport(frame.current!, () => {
      // The limit applies to the time between two signs of progress, not to the whole download.
      // The check keeps late progress from setting a timer after cleanup.
      const restartStallTimer = () => {
        clearTimeout(timer)
        if (isCurrent) timer = setTimeout(() => setStalled(true), stallTimeout)
      }
      setLoading(true)
      // Starts the timer before any progress, so that a download that never begins counts as
      // stalled, too.
      restartStallTimer()
      loadImage(url, restartStallTimer)
        .then(
          (loaded) => isCurrent && setImage(loaded),
          () => isCurrent && latestOnError.current(),
        )
        .finally(() => clearTimeout(timer))
    })
    return () => {
      isCurrent = false
      clearTimeout(timer)
      cancel()
    }
  }, [url])

  // The component stays mounted here, so the effect isn't cleaned up. Nothing resets the states
  // for a new URL, which is why the parent uses the URL as the key.
  if (hasStalled && !image) return null
  return (
    <figure ref={frame} className={styles.figure}>
      {image ? (
        <TapHigh
          className={styles.image}
          style={{ width: `calc(${203 * image.ratio} * var(--u))`, aspectRatio: image.ratio }}
          aria-label={altText}
          onTap={onTap}
        >
          <img src={image.source} alt="" draggable={false} onError={onError} />
        </TapHigh>
      ) : (
        <div className={styles.place}>{isLoading && <Spinner size={40} />}</div>
      )}
      {caption && <figcaption>{caption}</figcaption>}
    </figure>
  )
}

async function loadImage(url: string, onProgress: () => void): Promise<{ source: string; ratio: number }> {
  const image = new Image()
  image.src = await fileCache.url(url, onProgress)
  // Rejects if the data isn't an image, which then counts as a failed load. The natural size is
  // known afterwards: 1200 by 800 gives a ratio of 1.5.
  await image.decode()
  return { source: image.src, ratio: image.naturalWidth / image.naturalHeight }
}
