import type { ReactNode } from 'react'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './SettingRow.module.css'

interface Props {
  title: string
  /** What it is set to, before the arrow. */
  children?: ReactNode
  onTap: () => void
}

/** A line of a card that leads to a page. */
export const SettingRow = ({ title, children, onTap }: Props) => (
  <button type="button" className={styles.row} onClick={onTap}>
    <b>{title}</b>
    <span>{children}</span>
    <SvgIcon name="go" size={16} />
  </button>
)

/** Lines that belong together. */
export const SettingCard = ({ children }: { children: ReactNode }) => (
  <div className={styles.card}>{children}</div>
)
