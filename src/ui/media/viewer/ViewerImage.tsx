/*
 * Resolves an image's URL to a screen-sized one and shows that, with a placeholder until it's
 * there and a retry button after a failure. A failure can come from the effect that resolves the
 * URL or from the `NetworkImage` that loads it; both end in the same state. If the cache has a
 * different URL for the full size, that image is rendered on top.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { screenSizedImageUrl } from '../../../platform/media/screenSizedImageUrl'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { LoadFailure } from '../../widgets/LoadFailure'
import styles from './ViewerImage.module.css'

interface Props {
  item: ImageItem
  /** Shown until the image has loaded. Defaults to a darkened thumbnail. */
  placeholder?: ReactNode
}

/** An image with a retry button if it fails to load. The full resolution is only shown when zoomed. */
export function ViewerImage({ item: { url, thumbnail }, placeholder = <Preview url={thumbnail} /> }: Props) {
  const [screenSizedUrl, setScreenSizedUrl] = useState<string>()
  // Counting up reruns the effect for an unchanged `url`, and as the `key` it also mounts a new
  // `NetworkImage`.
  const [attempt, setAttempt] = useState(0)
  // Without a URL, the effect requests nothing, so this has to count as failed from the start.
  const [hasFailed, setFailed] = useState(!url)

  // biome-ignore lint/correctness/useExhaustiveDependencies: `attempt` triggers a retry
  useEffect(() => {
    // Drops a result that arrives after `url` has changed or the component is gone, so that a slow
    // older request can't replace a newer one.
    let isActive = true
    if (url) {
      screenSizedImageUrl(url).then(
        (url) => isActive && setScreenSizedUrl(url),
        () => isActive && setFailed(true),
      )
    }
    return () => {
      isActive = false
    }
  }, [url, attempt])

  const retry = async () => {
    // Awaited first, so that the next attempt starts only after the invalidation is done.
    await fileCache.invalidate(url)
    setScreenSizedUrl(undefined)
    setFailed(false)
    setAttempt(attempt + 1)
  }
  if (hasFailed) return <LoadFailure onRetry={() => void retry()} />
  if (!screenSizedUrl) return placeholder
  const fullSizeUrl = fileCache.urlIfReady(url)
  return (
    <div className={styles.image}>
      <NetworkImage
        key={attempt}
        url={screenSizedUrl}
        fit="contain"
        placeholder={placeholder}
        onFailed={() => setFailed(true)}
      />
      {fullSizeUrl !== screenSizedUrl && (
        <img className={styles.whole} src={fullSizeUrl} alt="" decoding="async" draggable={false} />
      )}
    </div>
  )
}

function Preview({ url }: { url: string | undefined }) {
  return (
    <span className={styles.preview}>
      {url && <NetworkImage url={url} fit="contain" placeholder={null} />}
    </span>
  )
}
