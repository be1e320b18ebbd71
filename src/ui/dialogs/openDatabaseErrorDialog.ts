import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { withTimeout } from '../../platform/withTimeout'

const databaseErrorDialog = page(
  '/NoDatabaseDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

/**
 * Offers to reload the app, which usually helps when the local database fails. Without it, there are no groups and
 * messages.
 */
export function openDatabaseErrorDialog(): void {
  // Several databases may fail at the same time.
  if (databaseErrorDialog.isOpen) return
  void databaseErrorDialog.open({
    title: S.current.loadFailed,
    content: S.current.systemBusyPleaseTryAgain,
    buttonText: S.current.retry,
    onConfirm: async () => {
      // Free some space first, as the device's storage may be full. The timeout is for bad connections, on which the
      // cache's worker may not load.
      await withTimeout(2000, fileCache.clear())
      location.reload()
    },
  })
}
