import styles from './MessageNewTagChat.module.css'

/** How many messages are new; of a muted conversation only that there are any. */
export function MessageNewTagChat({ count, isMuted }: { count: number; isMuted: boolean }) {
  if (isMuted) return <i className={styles.dot} />
  return <span className={styles.pill}>{count > 99 ? '···' : count}</span>
}
