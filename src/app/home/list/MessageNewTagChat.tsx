import styles from './MessageNewTagChat.module.css'

/** The unread count, or only a dot for a muted chat. */
export function MessageNewTagChat({ count, isMuted }: { count: number; isMuted: boolean }) {
  if (isMuted) return <i className={styles.dot} />
  return <span className={styles.pill}>{count > 99 ? '···' : count}</span>
}
