import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'

const groupDisbandedPage = page(
  '/GroupDisbandedDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

export const GroupDisbandedDialog = {
  /** Tells the user that the group of an invitation code or link has been disbanded. */
  show(): void {
    void groupDisbandedPage.open({
      title: S.current.thisGroupChatHasBeenDisbanded,
      content: S.current.thisGroupChatIsNoLongerAvailableAndCantBeJoined,
      buttonText: S.current.ok,
      onConfirm: () => navigator.pop(),
    })
  },
}
