import { type ReactNode, useEffect, useRef, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { scaledLength } from '../../look/scaledLength'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'
import { whenNearViewport } from '../../screen/whenNearViewport'
import styles from './NetworkImage.module.css'

interface Props {
  url: string
  /** Absent, the picture fills the box it lies in; where that has no height, it keeps its proportions. */
  width?: number | undefined
  height?: number | undefined
  fit?: 'cover' | 'contain' | 'fill'
  radius?: number
  /**
   * Holds the picture's place until it is there. Unless given, that is a quiet surface: another picture, of which nothing
   * remains a moment later, would only flash.
   */
  placeholder?: ReactNode
  errorView?: ReactNode
  onFailed?: (error: unknown) => void
  fadesIn?: boolean
}

/**
 * What all pictures from the network have in common: they come through the phone's cache, when they are nearly in
 * sight, and nothing jumps. With a new `url` the old picture stays until the new one is here; with a new `key` it
 * starts anew.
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
  /** How often it has been fetched anew, by address: what the phone keeps may be damaged. */
  const fetchedAnew = useRef('')
  const [attempt, setAttempt] = useState(0)
  const stopLoading = useRef(() => {})
  /** The next picture gets an element of its own: one that has said that it is broken may say nothing more. */
  const [broken, setBroken] = useState(0)
  const tryAnew = async () => {
    setBroken((count) => count + 1)
    if (fetchedAnew.current === url) {
      // With the network comes another one.
      void fileCache.invalidate(url)
      return fail(new Error('This is not a picture'))
    }
    fetchedAnew.current = url
    // It would come with the same one.
    stopLoading.current()
    setSource(undefined)
    setState('loading')
    await fileCache.invalidate(url)
    setAttempt((count) => count + 1)
  }

  useRetryWhenOnline(state === 'failed' ? () => setAttempt((count) => count + 1) : undefined)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads it again
  useEffect(() => {
    let isWanted = true
    const load = () =>
      fileCache.url(url).then(
        (source) => {
          if (!isWanted) return
          setSource(source)
          setState((state) => (state === 'failed' ? 'loading' : state))
        },
        (error) => isWanted && latestFail.current(error),
      )
    const stop = whenNearViewport(frame.current!, load)
    stopLoading.current = () => {
      isWanted = false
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
          key={broken}
          className={state === 'appearing' ? styles.appearing : undefined}
          src={source}
          alt=""
          draggable={false}
          decoding={wasReady.current ? 'sync' : 'async'}
          style={{ objectFit: fit }}
          onLoad={() => setState((state) => (state === 'loading' && fadesIn ? 'appearing' : 'shown'))}
          onAnimationEnd={() => setState('shown')}
          onError={() => void tryAnew()}
        />
      )}
    </span>
  )
}
