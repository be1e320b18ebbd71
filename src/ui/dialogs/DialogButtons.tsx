import type { ReactNode } from 'react'
import styles from './DialogButtons.module.css'

/** Common look of all dialog buttons. */
export const dialogButtonProps = {
  cancel: { type: 'outlined', borderWidth: 1, radius: 10, padding: [0, 12] },
  confirm: { type: 'primary', radius: 10, padding: [0, 12] },
} as const

/** Bottom row of a dialog. Two buttons get the same width if their labels fit. */
export function DialogButtons({ children }: { children: ReactNode }) {
  return <div className={styles.buttons}>{children}</div>
}
