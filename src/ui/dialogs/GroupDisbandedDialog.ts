import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'

const groupDisbandedPage = page(
  '/GroupDisbandedDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

export const GroupDisbandedDialog = {
  /** The group behind a code or a link is gone. */
  show(): void {
    void groupDisbandedPage.open({
      title: S.current.thisGroupChatHasBeenDisbanded,
      content: S.current.thisGroupChatIsNoLongerAvailableAndCantBeJoined,
      buttonText: S.current.ok,
      onConfirm: () => navigator.pop(),
    })
  },
}
