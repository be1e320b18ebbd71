import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { JumpUtils } from '../../routes/JumpUtils'
import { invitePeoplePage } from '../../routes/pages'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ClickableCreateGroupText.module.css'

/** The assistant's welcome message, with a link to create a group. */
export const ClickableCreateGroupText = observer(function ClickableCreateGroupText() {
  return (
    <>
      <p className={styles.text}>
        {S.current.welcomeToZorviGroupChatICanJoinAnytimeToChatCreateMediaOrHelpMakeResearchAndSlidesLetsStartNow.trim()}
      </p>
      <TapHigh className={styles.link} onTap={() => void createGroup()}>
        {S.current.createGroup}
      </TapHigh>
    </>
  )
})

/** Lets the user create a group, then replaces this page with the group's chat. */
async function createGroup(): Promise<void> {
  const page = navigator.top!
  const group = await invitePeoplePage.open({})
  if (!group) return
  // This page may no longer be on top, because the user may have answered a call in the meantime.
  navigator.remove(page)
  void JumpUtils.jumpToGroupChat(group)
}
