import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'

const unreadableLoginDialog = page(
  '/LockedLoginDialog',
  async () => (await import('../../ui/dialogs/ConfirmationDialog')).ConfirmationDialog,
  { kind: 'dialog', isDismissible: false },
)

/** Lies over the sign-in page. The login is on the phone and can mostly be read at the next start: only its owner gives it up. */
export function openUnreadableLoginDialog(): void {
  void unreadableLoginDialog.open({
    title: S.current.loadFailed,
    content: S.current.systemBusyPleaseTryAgain,
    cancelText: S.current.signIn,
    confirmText: S.current.tryAgain,
    closesOnOutsideTap: false,
    onCancel: () => {
      locator.find(StorageService).clearUserData()
      navigator.pop()
    },
    onConfirm: () => location.reload(),
  })
}
