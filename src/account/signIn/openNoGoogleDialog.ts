/*
 * Pushes a dialog with one button onto the navigator; the dialog's code is only loaded once it is
 * rendered.
 */
import { createElement, lazy } from 'react'
import { navigator } from '../../core/navigator/Navigator'

/**
 * `lazy` needs a module with a default export, so the named export is mapped to one.
 */
const CommonSingleConfirmDialog = lazy(() =>
  import('../../ui/dialogs/CommonSingleConfirmDialog').then((module) => ({
    default: module.CommonSingleConfirmDialog,
  })),
)

/** This phone offers no sign-in with Google. */
export function openNoGoogleDialog(): Promise<void> {
  return navigator.push({
    name: '/NoGoogleDialog',
    kind: 'dialog',
    render: () =>
      createElement(CommonSingleConfirmDialog, {
        title: 'Reminder information',
        content:
          'Detected that your device does not have Google Play services installed, unable to login in using Google',
        buttonText: 'Confirm',
        onConfirm: () => navigator.pop(),
      }),
  })
}
