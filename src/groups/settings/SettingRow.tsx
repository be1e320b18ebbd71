import type { ReactNode } from 'react'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './SettingRow.module.css'

interface Props {
  title: string
  /** The current value. */
  children?: ReactNode
  onTap: () => void
}

/** A row in a `SettingCard` that opens a page. */
export const SettingRow = ({ title, children, onTap }: Props) => (
  <button type="button" className={styles.row} onClick={onTap}>
    <b>{title}</b>
    <span>{children}</span>
    <SvgIcon name="go" size={16} />
  </button>
)

export const SettingCard = ({ children }: { children: ReactNode }) => (
  <div className={styles.card}>{children}</div>
)
