import { type ReactNode, useEffect, useRef, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { scaledLength } from '../../look/scaledLength'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'
import { whenNearViewport } from '../../screen/whenNearViewport'
import styles from './NetworkImage.module.css'

interface Props {
  url: string
  /** By default, the image fills its parent. If that has no height, the image keeps its aspect ratio. */
  width?: number | undefined
  height?: number | undefined
  fit?: 'cover' | 'contain' | 'fill'
  radius?: number
  /**
   * Shown until the image is loaded. The default is a plain surface, because a fallback image would only flash up for a
   * moment.
   */
  placeholder?: ReactNode
  errorView?: ReactNode
  onFailed?: (error: unknown) => void
  fadesIn?: boolean
}

/**
 * Lazy-loads an image through the file cache, without layout shifts. When `url` changes, the old image stays until the
 * new one is loaded. Change `key` as well to show the placeholder instead.
 */
export function NetworkImage({
  url,
  width,
  height,
  fit = 'cover',
  radius = 0,
  errorView,
  placeholder = url ? <span className={styles.waiting} /> : errorView,
  onFailed,
  fadesIn = false,
}: Props) {
  const frame = useRef<HTMLSpanElement>(null)
  const [source, setSource] = useState(() => (url ? fileCache.urlIfReady(url) : undefined))
  const wasReady = useRef(source !== undefined)
  const [state, setState] = useState<'loading' | 'appearing' | 'shown' | 'failed'>(
    wasReady.current ? 'shown' : 'loading',
  )
  const fail = (error: unknown) => {
    setState('failed')
    onFailed?.(error)
  }
  const latestFail = useRef(fail)
  latestFail.current = fail
  /** URL that was downloaded a second time, because the cached file may be damaged. */
  const redownloadedUrl = useRef('')
  const [attempt, setAttempt] = useState(0)
  const stopLoading = useRef(() => {})
  /** Key of the `<img>`, because the same element may not fire another `error` event. */
  const [errorCount, setErrorCount] = useState(0)
  const handleBrokenImage = async () => {
    setErrorCount((count) => count + 1)
    if (redownloadedUrl.current === url) {
      // Lets the next attempt, once the network is back, download the file again.
      void fileCache.invalidate(url)
      return fail(new Error('The file is not a valid image'))
    }
    redownloadedUrl.current = url
    // A pending load would bring back the damaged file.
    stopLoading.current()
    setSource(undefined)
    setState('loading')
    await fileCache.invalidate(url)
    setAttempt((count) => count + 1)
  }

  useRetryWhenOnline(state === 'failed' ? () => setAttempt((count) => count + 1) : undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads the image again
  useEffect(() => {
    let isActive = true
    const load = () =>
      fileCache.url(url).then(
        (source) => {
          if (!isActive) return
          setSource(source)
          setState((state) => (state === 'failed' ? 'loading' : state))
        },
        (error) => isActive && latestFail.current(error),
      )
    const stop = whenNearViewport(frame.current!, load)
    stopLoading.current = () => {
      isActive = false
      stop()
    }
    return stopLoading.current
  }, [url, attempt])

  return (
    <span
      ref={frame}
      className={styles.frame}
      style={{
        width: width === undefined ? undefined : scaledLength(width),
        height: height === undefined ? '100%' : scaledLength(height),
        borderRadius: scaledLength(radius),
      }}
    >
      {state === 'failed' ? errorView : state !== 'shown' && placeholder}
      {source && state !== 'failed' && (
        <img
          key={errorCount}
          className={state === 'appearing' ? styles.appearing : undefined}
          src={source}
          alt=""
          draggable={false}
          decoding={wasReady.current ? 'sync' : 'async'}
          style={{ objectFit: fit }}
          onLoad={() => setState((state) => (state === 'loading' && fadesIn ? 'appearing' : 'shown'))}
          onAnimationEnd={() => setState('shown')}
          onError={() => void handleBrokenImage()}
        />
      )}
    </span>
  )
}
