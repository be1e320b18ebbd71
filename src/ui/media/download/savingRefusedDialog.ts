import { page } from '../../../core/navigator/page'

/** The phone lets nothing be saved; leads to where that can be changed. */
export const savingRefusedDialog = page(
  '/SavingRefusedDialog',
  async () => (await import('./SavingRefusedDialog')).SavingRefusedDialog,
  { kind: 'dialog' },
)
