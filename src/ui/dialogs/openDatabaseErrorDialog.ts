import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { withTimeout } from '../../platform/withTimeout'

const databaseErrorDialog = page(
  '/NoDatabaseDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

/** For errors of the local database, without which there are no groups and messages. Reloading usually helps. */
export function openDatabaseErrorDialog(): void {
  // Several databases may fail at the same time.
  if (databaseErrorDialog.isOpen) return
  void databaseErrorDialog.open({
    title: S.current.loadFailed,
    content: S.current.systemBusyPleaseTryAgain,
    buttonText: S.current.retry,
    onConfirm: async () => {
      // The device's storage may be full. The timeout covers a bad connection, when the cache's worker can't be loaded.
      await withTimeout(2000, fileCache.clear())
      location.reload()
    },
  })
}
