import { when } from 'mobx'
import { page } from '../../../core/navigator/page'
import type { ContactPicker } from './ContactPicker'
import { ContactPickerModal } from './ContactPickerModal'

const contactPicker = page('/ContactPickerModal', () => ContactPickerModal, {
  kind: 'sheet',
  keepsKeyboardOpen: true,
})

export const ModalBottomSheetUtils = {
  /** Lets the user choose whom to mention. Resolves when the sheet is closed; then `selected` tells who it was. */
  async showContactPickerModal(picker: ContactPicker): Promise<void> {
    const closing = when(
      () => picker.shouldClose,
      () => contactPicker.close(),
    )
    // Here, not in the sheet: that is still there on its way out.
    const enter = (event: InputEvent) => {
      if (event.inputType !== 'insertLineBreak') return
      event.preventDefault()
      if (picker.bestMatch) picker.select(picker.bestMatch)
      contactPicker.close()
    }
    document.addEventListener('beforeinput', enter)
    await contactPicker.open({ picker })
    document.removeEventListener('beforeinput', enter)
    closing()
  },
}
