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

/**
 * Opens above the sign-in page when the stored login can't be decrypted. The next start can usually read it again, so
 * only the user may discard it.
 */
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
