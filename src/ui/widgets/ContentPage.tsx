/*
 * Stacks an app bar 50 design units high above the children; without `isConnected`, `ComAppBar`
 * measures the title and shortens one that doesn't fit.
 */
import type { ReactNode } from 'react'
import { ComAppBar } from './ComAppBar'
import styles from './ContentPage.module.css'

interface Props {
  title?: string
  actions?: ReactNode
  children: ReactNode
}

/** Document or web page below a narrow app bar. */
export function ContentPage({ title, actions, children }: Props) {
  return (
    <div className={styles.page}>
      <div className={styles.bar}>
        <ComAppBar height={50} title={title} actions={actions} />
      </div>
      {children}
    </div>
  )
}
