import { useEffect, useState } from 'react'
import { thumbnailUrl } from '../../../platform/media/thumbnailUrl'
import { BuildShimmerContainer } from '../../widgets/images/BuildShimmerContainer'
import { ErrorIcon } from '../../widgets/images/ErrorIcon'
import styles from './Thumbnail.module.css'

/** A small square copy of a photo, which fills its box. */
export function Thumbnail({ path }: { path: string }) {
  const [url, setUrl] = useState('')
  const [isFailed, setFailed] = useState(false)
  useEffect(() => {
    let isWanted = true
    thumbnailUrl(path).then(
      (url) => isWanted && setUrl(url),
      () => isWanted && setFailed(true),
    )
    return () => {
      isWanted = false
    }
  }, [path])

  if (isFailed) return <ErrorIcon />
  return url ? <img className={styles.image} src={url} alt="" draggable={false} /> : <BuildShimmerContainer />
}
