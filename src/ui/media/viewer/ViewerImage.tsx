import { type ReactNode, useState } from 'react'
import { fileCache } from '../../../platform/files/FileCache'
import { ContentFailure } from '../../widgets/ContentFailure'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import styles from './ViewerImage.module.css'

interface Props {
  item: ImageItem
  /** Holds its place until it is there; absent, its small copy does, a little darker. */
  placeholder?: ReactNode
}

/** A picture in full. One that could not be had can be tried again. */
export function ViewerImage({ item: { url, thumbnail }, placeholder = <Preview url={thumbnail} /> }: Props) {
  const [attempt, setAttempt] = useState(0)
  const [hasFailed, setFailed] = useState(!url)
  const retry = async () => {
    await fileCache.forget(url)
    setAttempt(attempt + 1)
    setFailed(false)
  }
  if (hasFailed) return <ContentFailure onRetry={() => void retry()} />
  return (
    <NetworkImage
      key={attempt}
      url={url}
      fit="contain"
      placeholder={placeholder}
      onFailed={() => setFailed(true)}
    />
  )
}

function Preview({ url }: { url: string | undefined }) {
  return (
    <span className={styles.preview}>
      {url && <NetworkImage url={url} fit="contain" placeholder={null} />}
    </span>
  )
}
