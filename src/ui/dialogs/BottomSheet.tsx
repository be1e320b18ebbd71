import type { ReactNode } from 'react'
import styles from './BottomSheet.module.css'
import { useSheetDrag } from './useSheetDrag'

interface Props {
  className?: string
  /** A flick closes it. */
  isLight?: boolean
  children: ReactNode
}

/** What a sheet at the bottom stands on. */
export function BottomSheet({ className = '', isLight, children }: Props) {
  return (
    <section ref={useSheetDrag({ isLight })} className={`${styles.sheet} ${className}`}>
      <i className={styles.handle} />
      {children}
    </section>
  )
}
