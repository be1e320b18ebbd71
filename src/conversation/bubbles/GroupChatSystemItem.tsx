import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { AppUpdateManager } from '../../ui/dialogs/update/AppUpdateManager'
import { TapHigh } from '../../ui/widgets/TapHigh'
import type { BubbleProps } from './frame/BubbleProps'
import { TimeHeader } from './frame/TimeHeader'
import styles from './GroupChatSystemItem.module.css'

/** A notice in the middle of the conversation. */
export const GroupChatSystemItem = observer(function GroupChatSystemItem({
  message,
  isUpdateNotice,
}: BubbleProps & {
  /** Shows a notice in place of a message that needs a newer version of the app. */
  isUpdateNotice?: boolean
}) {
  if (!isUpdateNotice && !message.content) return null
  return (
    <>
      <TimeHeader message={message} />
      <div className={styles.notice} data-notice>
        {isUpdateNotice ? <UpdateNotice /> : message.content}
      </div>
    </>
  )
})

const UpdateNotice = observer(function UpdateNotice() {
  return (
    <>
      {S.current.thisMessageRequiresTheLatestVersion}{' '}
      <TapHigh className={styles.link} onTap={() => void AppUpdateManager.checkForUpdate()}>
        {S.current.tapToUpdateTheApp}
      </TapHigh>
    </>
  )
})
