import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'

const groupDisbandedPage = page(
  '/GroupDisbandedDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

export const GroupDisbandedDialog = {
  /** For invitation codes and links of a disbanded group. */
  show(): void {
    void groupDisbandedPage.open({
      title: S.current.thisGroupChatHasBeenDisbanded,
      content: S.current.thisGroupChatIsNoLongerAvailableAndCantBeJoined,
      buttonText: S.current.ok,
      onConfirm: () => navigator.pop(),
    })
  },
}
