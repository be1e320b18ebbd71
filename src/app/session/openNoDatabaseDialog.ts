import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'

const CommonSingleConfirmDialog = lazy(() =>
  import('../../ui/dialogs/CommonSingleConfirmDialog').then((module) => ({
    default: module.CommonSingleConfirmDialog,
  })),
)

const name = '/NoDatabaseDialog'

/** Without its database the app has no groups and messages to show. Mostly a new start helps. */
export function openNoDatabaseDialog(): void {
  // Each of the databases says so.
  if (navigator.stack.some((route) => route.name === name)) return
  void navigator.push({
    name,
    kind: 'dialog',
    render: () =>
      createElement(CommonSingleConfirmDialog, {
        title: S.current.loadFailed,
        content: S.current.systemBusyPleaseTryAgain,
        buttonText: S.current.retry,
        onConfirm: () => location.reload(),
      }),
  })
}
