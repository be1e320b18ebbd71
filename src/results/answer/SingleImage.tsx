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
  /** It can't be had. */
  onError: () => void
}

/** Between two pieces of it, in milliseconds. */
const stallTimeout = 5000

/** One picture in its own proportions, as wide as the text at most. One that is late leaves no gap until it is here. */
export function SingleImage({ image: { url, altText, caption }, onTap, onError }: Props) {
  const frame = useRef<HTMLElement>(null)
  const [shown, setShown] = useState<{ source: string; ratio: number }>()
  const [isLoading, setLoading] = useState(false)
  const [isLate, setLate] = useState(false)
  const gone = useRef(onError)
  gone.current = onError

  useEffect(() => {
    let isWanted = true
    let timer: ReturnType<typeof setTimeout>
    const stop = whenNearViewport(frame.current!, () => {
      const wait = () => {
        clearTimeout(timer)
        if (isWanted) timer = setTimeout(() => setLate(true), stallTimeout)
      }
      setLoading(true)
      wait()
      loadImage(url, wait)
        .then(
          (picture) => isWanted && setShown(picture),
          () => isWanted && gone.current(),
        )
        .finally(() => clearTimeout(timer))
    })
    return () => {
      isWanted = false
      clearTimeout(timer)
      stop()
    }
  }, [url])

  if (isLate && !shown) return null
  return (
    <figure ref={frame} className={styles.figure}>
      {shown ? (
        <TapHigh
          className={styles.picture}
          style={{ width: `calc(${203 * shown.ratio} * var(--u))`, aspectRatio: shown.ratio }}
          aria-label={altText}
          onTap={onTap}
        >
          <img src={shown.source} alt="" draggable={false} onError={onError} />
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
  await image.decode()
  return { source: image.src, ratio: image.naturalWidth / image.naturalHeight }
}
