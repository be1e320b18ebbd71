import type { ReactNode } from 'react'
import styles from './BottomSheet.module.css'
import { useSwipeToClose } from './useSwipeToClose'

interface Props {
  className?: string
  /** A flick closes it. */
  closesOnFlick?: boolean
  children: ReactNode
}

/** What a sheet at the bottom stands on. */
export function BottomSheet({ className = '', closesOnFlick, children }: Props) {
  return (
    <section ref={useSwipeToClose({ isLight: closesOnFlick })} className={`${styles.sheet} ${className}`}>
      <i className={styles.handle} />
      {children}
    </section>
  )
}
