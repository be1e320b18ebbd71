import { BuildShimmerContainer } from '../../widgets/images/BuildShimmerContainer'
import styles from './MediaShimmer.module.css'

/** Where a found picture will be. */
export function MediaShimmer() {
  return (
    <span className={styles.place}>
      <BuildShimmerContainer height={249} tone="grey" />
    </span>
  )
}
