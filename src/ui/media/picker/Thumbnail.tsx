/*
 * Requests the thumbnail's URL for a path and shows a shimmer until it arrives, or an icon if the
 * request fails.
 */
import { useEffect, useState } from 'react'
import { thumbnailUrl } from '../../../platform/media/thumbnailUrl'
import { BuildShimmerContainer } from '../../widgets/images/BuildShimmerContainer'
import { FailedMediaIcon } from '../../widgets/images/FailedMediaIcon'
import styles from './Thumbnail.module.css'

/** Shows a small, square copy of a photo. Fills its container. */
export function Thumbnail({ path }: { path: string }) {
  const [url, setUrl] = useState('')
  const [isFailed, setFailed] = useState(false)
  useEffect(() => {
    // Cleared when the path changes or the component goes away, so that a late answer for an
    // earlier path can't replace the current image.
    let isActive = true
    thumbnailUrl(path).then(
      (url) => isActive && setUrl(url),
      () => isActive && setFailed(true),
    )
    return () => {
      isActive = false
    }
  }, [path])

  if (isFailed) return <FailedMediaIcon />
  return url ? <img className={styles.image} src={url} alt="" draggable={false} /> : <BuildShimmerContainer />
}
