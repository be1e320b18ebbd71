import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { fileCache } from '../../platform/files/FileCache'
import { within } from '../../platform/within'

const noDatabaseDialog = page(
  '/NoDatabaseDialog',
  async () => (await import('./CommonSingleConfirmDialog')).CommonSingleConfirmDialog,
  { kind: 'dialog' },
)

/** Without its database the app has no groups and messages to show. Mostly a new start helps. */
export function openNoDatabaseDialog(): void {
  // Each of the databases says so.
  if (noDatabaseDialog.isOpen) return
  void noDatabaseDialog.open({
    title: S.current.loadFailed,
    content: S.current.systemBusyPleaseTryAgain,
    buttonText: S.current.retry,
    onConfirm: async () => {
      // The phone may be full, and stay so. On a bad line, the code that makes room may not have come.
      await within(2000, fileCache.clear())
      location.reload()
    },
  })
}
