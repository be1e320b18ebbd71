import type { ReactNode } from 'react'
import styles from './BottomSheet.module.css'
import { useSwipeToClose } from './useSwipeToClose'

interface Props {
  className?: string
  /** Lets a shorter or slower swipe close the sheet. */
  closesOnFlick?: boolean
  children: ReactNode
}

/** Bottom sheet that closes when it's swiped down. */
export function BottomSheet({ className = '', closesOnFlick, children }: Props) {
  return (
    <section ref={useSwipeToClose({ closesOnFlick })} className={`${styles.sheet} ${className}`}>
      <i className={styles.handle} />
      {children}
    </section>
  )
}
