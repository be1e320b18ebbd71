import { S } from '../../l10n/S'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import styles from './MessageInputSendWidget.module.css'

interface Props {
  hasContent: boolean
  uploadsDone: boolean
  onTap: () => void
}

/** Grows out of its empty place when there is something to send, and lights up when it may go. */
export function MessageInputSendWidget({ hasContent, uploadsDone, onTap }: Props) {
  const isReady = hasContent && uploadsDone
  const state = isReady ? styles.ready : hasContent ? styles.waiting : ''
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
      <PictureIcon name="un_send_message" size={32} />
      <PictureIcon name="send_message" size={32} />
    </button>
  )
}
