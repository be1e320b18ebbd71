import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'

const CommonSingleConfirmDialog = lazy(() =>
  import('../../ui/dialogs/CommonSingleConfirmDialog').then((module) => ({
    default: module.CommonSingleConfirmDialog,
  })),
)

/** Without its database the app has no groups and messages to show. Mostly a new start helps. */
export function openNoDatabaseDialog(): void {
  void navigator.push({
    name: '/NoDatabaseDialog',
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
