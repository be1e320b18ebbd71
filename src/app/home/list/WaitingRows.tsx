import { useEffect, useState } from 'react'
import { BuildShimmerContainer } from '../../../ui/widgets/images/BuildShimmerContainer'
import { GroupEmptyWidget } from './GroupEmptyWidget'
import styles from './WaitingRows.module.css'

/** After this nobody believes any more that conversations are on their way. */
const patience = 10_000

/** The list before the first conversations have ever reached this phone. */
export function WaitingRows() {
  const [isOver, setOver] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), patience)
    return () => clearTimeout(timer)
  }, [])
  if (isOver) return <GroupEmptyWidget isNarrowed={false} hasFailed />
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
