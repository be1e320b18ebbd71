/*
 * Shows a welcome text with a link that starts a new group. The link first checks that the user
 * has a phone number and otherwise offers the way to the account page. With a number it opens the
 * invite page, and if a group comes back, the current page gives way to that group's chat.
 */
import { observer } from 'mobx-react-lite'
import { mineInfoPage } from '../../account/accountPages'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { invitePeoplePage } from '../../groups/invitePeoplePage'
import { S } from '../../l10n/S'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { JumpUtils } from '../JumpUtils'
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
  if (!locator.find(StorageService).getUserInfoData().userPhone) return askForPhoneNumber()
  const group = await invitePeoplePage.open({})
  // Without a resulting group the user simply stays where they are.
  if (!group) return
  // Pop comes first: after the jump it would close the chat that was just opened. The jump isn't
  // awaited, because it resolves only when that chat is closed.
  navigator.pop()
  void JumpUtils.jumpToGroupChat(group)
}

/**
 * The dynamic import loads the dialog's code when it is needed and not along with this text.
 */
const phoneNumberDialog = page(
  '/MessageDialog',
  async () => (await import('../../ui/dialogs/MessageDialog')).MessageDialog,
  { kind: 'dialog' },
)

function askForPhoneNumber(): void {
  void phoneNumberDialog.open({
    title: '',
    content: S.current.phoneNumberNotVerifiedVerifyNowToEnableGroupChat,
    leftText: S.current.cancel,
    rightText: S.current.confirm,
    onLeft: () => navigator.pop(),
    // The dialog has to go before the account page opens, or the pop would hit that page.
    onRight: () => {
      navigator.pop()
      void mineInfoPage.open()
    },
  })
}
