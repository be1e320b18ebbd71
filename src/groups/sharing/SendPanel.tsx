/*
 * Takes the note and sends the message to the groups selected in the controller. The note, the
 * selection and the sending state all live in the controller, so they outlast this panel when it
 * disappears because the last group is deselected. A complete send closes the surrounding sheet
 * and shows a toast, while a partial one leaves it open.
 */
import { observer } from 'mobx-react-lite'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import { getQuoteMedia } from '../../model/message/getQuoteMedia'
import { vibration } from '../../platform/vibration/vibration'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { NetworkImage } from '../../ui/widgets/images/NetworkImage'
import { Spinner } from '../../ui/widgets/Spinner'
import styles from './SendPanel.module.css'
import type { ShareController } from './ShareController'

const { shareReport, shareSlides } = GroupChatMessageContentType
/**
 * Keyed by the numeric content type. Types without an entry get the general image placeholder in
 * MessageThumbnail.
 */
const placeholders = { [shareReport]: 'report_placeholder', [shareSlides]: 'ppt_placeholder' } as const

/** Sends the message to the selected groups, with an optional note. */
export const SendPanel = observer(function SendPanel({ controller }: { controller: ShareController }) {
  // True while the controller is sending to any group, which blocks a second tap from sending the
  // same message again.
  const isSending = controller.sendingGroups.length > 0
  const send = async () => {
    vibration.vibrate(40)
    // Remembered before the await, so that the sheet holding this panel is removed even if
    // something else is on top by then.
    const sheet = navigator.top!
    controller.trackShare('chat')
    // On false the groups still to be served stay selected, including those picked during sending,
    // so the next tap sends to just these.
    if (!(await controller.sendToSelectedGroups())) return
    navigator.remove(sheet)
    showInfoToast(S.current.sent)
  }
  return (
    <div className={styles.panel}>
      <label className={styles.note}>
        <textarea
          aria-label={S.current.sendMessage}
          placeholder={S.current.sendMessage}
          value={controller.note}
          onChange={({ target }) => controller.setNote(target.value)}
        />
        <MessageThumbnail controller={controller} />
      </label>
      <div className={styles.buttons}>
        <CustomButton type="outlined" borderWidth={1} onPressed={() => navigator.pop()}>
          {S.current.cancel}
        </CustomButton>
        <CustomButton type="primary" onPressed={isSending ? undefined : () => void send()}>
          {S.current.send}
          {isSending && <Spinner size={16} />}
        </CustomButton>
      </div>
    </div>
  )
})

function MessageThumbnail({ controller: { message } }: { controller: ShareController }) {
  const { attachments: [attachment] = [] } = message
  // `||` instead of `??` lets an empty URL fall through to the next candidate: thumbnail, then
  // full attachment, then quoted media.
  const url = attachment?.attachment_thumbail_url || attachment?.attachment_url || getQuoteMedia(message)?.url
  if (!url) return null
  const contentType = message.content_type as keyof typeof placeholders
  const placeholder = (
    <img
      className={styles.placeholder}
      src={svgUrl(placeholders[contentType] ?? 'template_list_image_placeholder')}
      alt=""
    />
  )
  return (
    <NetworkImage
      url={url}
      width={56}
      height={56}
      radius={4}
      placeholder={placeholder}
      errorView={placeholder}
    />
  )
}
