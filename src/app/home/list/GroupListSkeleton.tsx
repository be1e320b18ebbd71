import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import styles from './GroupListSkeleton.module.css'

/** Shown while the list of chats is loading and this device has no stored one. */
export function GroupListSkeleton() {
  return (
    <div className={styles.rows} aria-hidden>
      {[150, 96, 128, 180, 112, 140].map((width) => (
        <div key={width} className={styles.row}>
          <BuildShimmerContainer width={48} height={48} radius={8} />
          <span>
            <BuildShimmerContainer width={width} height={12} radius={6} />
            <BuildShimmerContainer width={width + 64} height={10} radius={5} />
          </span>
        </div>
      ))}
    </div>
  )
}
