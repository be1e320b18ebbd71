/*
 * Waits until the picture's place is near, then fetches and decodes it, and only then shows it in
 * its real proportions. A timer runs beside the fetch and hides the empty place when nothing has
 * arrived for too long. A failure goes to the parent, which takes the picture out of its group.
 */
import { useEffect, useRef, useState } from 'react'
import { fileCache } from '../../platform/files/FileCache'
import type { MarkdownPicture } from '../../ui/markdown/MarkdownParts'
import { whenNear } from '../../ui/screen/whenNear'
import { Spinner } from '../../ui/widgets/Spinner'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './PictureGroup.module.css'

interface Props {
  picture: MarkdownPicture
  onTap: () => void
  /** It can't be had. */
  onGone: () => void
}

/** Between two pieces of it, in milliseconds. */
const longestWait = 5000

/** One picture in its own proportions, as wide as the text at most. One that is late leaves no gap until it is here. */
export function SinglePicture({ picture: { url, text, caption }, onTap, onGone }: Props) {
  // The effect needs this element, so the first render must include the figure. It does, because
  // `isLate` starts as false.
  const frame = useRef<HTMLElement>(null)
  const [shown, setShown] = useState<{ source: string; ratio: number }>()
  const [isLoading, setLoading] = useState(false)
  const [isLate, setLate] = useState(false)
  // The effect calls the callback through this ref and thus depends on the URL alone, though the
  // parent passes a new function on each render.
  const gone = useRef(onGone)
  gone.current = onGone

  useEffect(() => {
    let isWanted = true
    let timer: ReturnType<typeof setTimeout>
    const stop = whenNear(frame.current!, () => {
      // Called once at the start and again with each piece that arrives. A fetch of 12 seconds
      // with a piece every 4 seconds is therefore not late.
      const wait = () => {
        clearTimeout(timer)
        if (isWanted) timer = setTimeout(() => setLate(true), longestWait)
      }
      setLoading(true)
      wait()
      load(url, wait)
        .then(
          (picture) => isWanted && setShown(picture),
          () => isWanted && gone.current(),
        )
        .finally(() => clearTimeout(timer))
    })
    // The flag goes down first, so a fetch that ends later changes no state and reports no
    // failure. The fetch itself isn't stopped.
    return () => {
      isWanted = false
      clearTimeout(timer)
      stop()
    }
  }, [url])

  if (isLate && !shown) return null
  // A ratio of 1.5 gives a width of 304.5 units, and with the aspect ratio a height of 203, unless
  // the stylesheet limits them.
  return (
    <figure ref={frame} className={styles.figure}>
      {shown ? (
        <TapHigh
          className={styles.picture}
          style={{ width: `calc(${203 * shown.ratio} * var(--u))`, aspectRatio: shown.ratio }}
          aria-label={text}
          onTap={onTap}
        >
          <img src={shown.source} alt="" draggable={false} onError={onGone} />
        </TapHigh>
      ) : (
        <div className={styles.place}>{isLoading && <Spinner size={40} />}</div>
      )}
      {caption && <figcaption>{caption}</figcaption>}
    </figure>
  )
}

async function load(url: string, onProgress: () => void): Promise<{ source: string; ratio: number }> {
  const image = new Image()
  image.src = await fileCache.url(url, onProgress)
  // Without this step, a broken file would be shown, and the natural size might still be 0.
  await image.decode()
  return { source: image.src, ratio: image.naturalWidth / image.naturalHeight }
}
