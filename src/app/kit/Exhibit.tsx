import type { ReactNode } from 'react'
import styles from './Exhibit.module.css'

/** A room of the gallery. A file in `exhibits` that exports one as `exhibit` is found by itself. */
export interface Exhibit {
  title: string
  render: () => ReactNode
}

/** One piece with its name, in one state or several. */
export function Example({ name, children }: { name: string; children: ReactNode }) {
  return (
    <section className={styles.piece}>
      <h2>{name}</h2>
      <div className={styles.states}>{children}</div>
    </section>
  )
}
