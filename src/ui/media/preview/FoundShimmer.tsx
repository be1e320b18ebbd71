import { BuildShimmerContainer } from '../../widgets/images/BuildShimmerContainer'
import styles from './FoundShimmer.module.css'

/** Where a found picture will be. */
export function FoundShimmer() {
  return (
    <span className={styles.place}>
      <BuildShimmerContainer height={249} tone="grey" />
    </span>
  )
}
