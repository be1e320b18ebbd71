import type { ReactNode } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import styles from './ChatMessageDetail.module.css'

/** A whole message in large letters over the blurred conversation; a tap anywhere closes it. */
export function ChatMessageDetail({ children }: { children: ReactNode }) {
  return (
    // biome-ignore lint/a11y: the phone's back closes it too
    <div className={styles.page} onClick={() => navigator.pop()}>
      <div className={styles.text}>{children}</div>
    </div>
  )
}
