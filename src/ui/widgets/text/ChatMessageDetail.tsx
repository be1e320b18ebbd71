import type { ReactNode } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import styles from './ChatMessageDetail.module.css'

/** Full message in large text on top of the blurred conversation. A tap anywhere closes it. */
export function ChatMessageDetail({ children }: { children: ReactNode }) {
  return (
    // biome-ignore lint/a11y: the back button closes it, too
    <div className={styles.page} onClick={() => navigator.pop()}>
      <div className={styles.text}>{children}</div>
    </div>
  )
}
