import type { ComponentProps } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { ConfirmationDialog } from './ConfirmationDialog'

interface ConfirmOptions {
  title?: string
  content: string
  note?: string
  confirmText: string
  cancelText?: string
  /** For actions that may fail: runs instead of closing the dialog, which the caller then has to close. */
  onConfirmKeepOpen?: () => void
}

const confirmationDialog = page<ComponentProps<typeof ConfirmationDialog>, boolean>(
  '/ConfirmationDialog',
  () => ConfirmationDialog,
  { kind: 'dialog' },
)

/** Resolves to true if the user confirms. */
export async function askToConfirm({
  title = '',
  onConfirmKeepOpen,
  ...texts
}: ConfirmOptions): Promise<boolean> {
  const result = await confirmationDialog.open({
    title,
    cancelText: S.current.cancel,
    ...texts,
    onCancel: () => navigator.pop(false),
    onConfirm: onConfirmKeepOpen ?? (() => navigator.pop(true)),
  })
  return result === true
}
