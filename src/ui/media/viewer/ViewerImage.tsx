import { type ReactNode, useEffect, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { screenSizedImageUrl } from '../../../platform/media/screenSizedImageUrl'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import { LoadFailure } from '../../widgets/LoadFailure'
import styles from './ViewerImage.module.css'

interface Props {
  item: ImageItem
  /** Holds its place until it is there; absent, its small copy does, a little darker. */
  placeholder?: ReactNode
}

/** A picture in full. One that could not be had can be tried again. */
export function ViewerImage({ item: { url, thumbnail }, placeholder = <Preview url={thumbnail} /> }: Props) {
  const [copy, setCopy] = useState<string>()
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setFailed] = useState(!url)

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt asks anew
  useEffect(() => {
    let isWanted = true
    if (url) {
      screenSizedImageUrl(url).then(
        (copy) => isWanted && setCopy(copy),
        () => isWanted && setFailed(true),
      )
    }
    return () => {
      isWanted = false
    }
  }, [url, attempt])

  const retry = async () => {
    await fileCache.invalidate(url)
    setCopy(undefined)
    setFailed(false)
    setAttempt(attempt + 1)
  }
  if (hasFailed) return <LoadFailure onRetry={() => void retry()} />
  if (!copy) return placeholder
  const whole = fileCache.urlIfReady(url)
  return (
    <div className={styles.picture}>
      <NetworkImage
        key={attempt}
        url={copy}
        fit="contain"
        placeholder={placeholder}
        onFailed={() => setFailed(true)}
      />
      {whole !== copy && (
        <img className={styles.whole} src={whole} alt="" decoding="async" draggable={false} />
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
