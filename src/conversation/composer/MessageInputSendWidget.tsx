/*
 * Draws the send button from two flags. The button stays mounted even without content and is then
 * taken out of the tab order and the accessibility tree.
 */
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './MessageInputSendWidget.module.css'

interface Props {
  hasContent: boolean
  uploadsDone: boolean
  onTap: () => void
}

/** Appears when there is something to send, and lights up when all uploads are done. */
export function MessageInputSendWidget({ hasContent, uploadsDone, onTap }: Props) {
  const isReady = hasContent && uploadsDone
  const state = isReady ? styles.ready : hasContent ? styles.waiting : ''
  // `aria-disabled` doesn't stop clicks, so the handler itself is left out until ready. While
  // uploads run, the button can still be focused.
  return (
    <button
      type="button"
      className={`${styles.send} ${state}`}
      aria-label={S.current.send}
      aria-disabled={!isReady}
      aria-hidden={!hasContent}
      tabIndex={hasContent ? 0 : -1}
      onClick={isReady ? onTap : undefined}
    >
      <SvgIcon name="un_send_message" size={32} />
      <SvgIcon name="send_message" size={32} />
    </button>
  )
}
