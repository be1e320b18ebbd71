import { BuildShimmerContainer } from '../../widgets/images/BuildShimmerContainer'
import styles from './MediaShimmer.module.css'

/** Placeholder for an image that is loading. */
export function MediaShimmer() {
  return (
    <span className={styles.place}>
      <BuildShimmerContainer height={249} tone="grey" />
    </span>
  )
}
