import type { ReactNode } from 'react'
import styles from './DialogButtons.module.css'

/** How the buttons of all dialogs look. */
export const dialogButtonProps = {
  cancel: { type: 'outlined', borderWidth: 1, radius: 10, padding: [0, 12] },
  confirm: { type: 'primary', radius: 10, padding: [0, 12] },
} as const

/** The row at the foot of a dialog's card; two buttons share it, equally where their words allow it. */
export function DialogButtons({ children }: { children: ReactNode }) {
  return <div className={styles.buttons}>{children}</div>
}
