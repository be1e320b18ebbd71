import styles from './ListItemText.module.css'

interface Props {
  title: string | undefined
  /** Smaller, below the title. */
  detail?: string | undefined
}

/** Title and detail of a list item, each truncated to one line. */
export const ListItemText = ({ title, detail }: Props) => (
  <span className={styles.lines}>
    <b>{title}</b>
    {detail && <small>{detail}</small>}
  </span>
)
