import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { JumpUtils } from '../../routes/JumpUtils'
import { invitePeoplePage } from '../../routes/pages'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ClickableCreateGroupText.module.css'

/** The assistant's first words, which end in a way to a group of the user's own. */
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

async function createGroup(): Promise<void> {
  const page = navigator.top!
  const group = await invitePeoplePage.open({})
  if (!group) return
  // A call may have been answered meanwhile.
  navigator.remove(page)
  void JumpUtils.jumpToGroupChat(group)
}
