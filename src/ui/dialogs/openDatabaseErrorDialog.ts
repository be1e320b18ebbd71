import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { withTimeout } from '../../platform/withTimeout'

const databaseErrorDialog = page(
  '/NoDatabaseDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

/** Without its database the app has no groups and messages to show. Mostly a new start helps. */
export function openDatabaseErrorDialog(): void {
  // Each of the databases says so.
  if (databaseErrorDialog.isOpen) return
  void databaseErrorDialog.open({
    title: S.current.loadFailed,
    content: S.current.systemBusyPleaseTryAgain,
    buttonText: S.current.retry,
    onConfirm: async () => {
      // The phone may be full, and stay so. On a bad line, the code that makes room may not have come.
      await withTimeout(2000, fileCache.clear())
      location.reload()
    },
  })
}
