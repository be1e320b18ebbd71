import type { ReactNode } from 'react'
import styles from './Exhibit.module.css'

/** A page of the component gallery. Files in `exhibits` that export an `exhibit` are picked up automatically. */
export interface Exhibit {
  title: string
  render: () => ReactNode
}

/** A component with its name, in one or more states. */
export function Example({ name, children }: { name: string; children: ReactNode }) {
  return (
    <section className={styles.example}>
      <h2>{name}</h2>
      <div className={styles.states}>{children}</div>
    </section>
  )
}
