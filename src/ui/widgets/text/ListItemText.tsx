import styles from './ListItemText.module.css'

interface Props {
  title: string | undefined
  /** Below it, in small letters. */
  detail?: string | undefined
}

/** What a row of a list is about; each line is cut where the room ends. */
export const ListItemText = ({ title, detail }: Props) => (
  <span className={styles.lines}>
    <b>{title}</b>
    {detail && <small>{detail}</small>}
  </span>
)
