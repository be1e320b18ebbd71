import { ErrorIcon } from '../../widgets/images/ErrorIcon'
import type { ImageItem } from '../../widgets/images/ImageItem'
import { NetworkImage } from '../../widgets/images/NetworkImage'
import styles from './ViewerImage.module.css'

/** A picture in full, over its small copy until it is there. */
export function ViewerImage({ item }: { item: ImageItem }) {
  const failure = (
    <span className={styles.failure}>
      <ErrorIcon />
    </span>
  )
  const preview = (
    <span className={styles.preview}>
      {item.thumbnail && <NetworkImage url={item.thumbnail} fit="contain" placeholder={null} />}
    </span>
  )
  if (!item.url) return failure
  return <NetworkImage url={item.url} fit="contain" placeholder={preview} errorView={failure} />
}
