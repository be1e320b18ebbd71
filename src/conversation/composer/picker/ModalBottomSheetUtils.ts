import { when } from 'mobx'
import { page } from '../../../core/navigator/page'
import { ContactPickerModal } from './ContactPickerModal'
import type { MentionPicker } from './MentionPicker'

const contactPicker = page('/ContactPickerModal', () => ContactPickerModal, {
  kind: 'sheet',
  keepsKeyboardOpen: true,
})

export const ModalBottomSheetUtils = {
  /**
   * Lets the user pick members to mention. When this resolves, the sheet is closed and they are in `picker.selected`.
   */
  async showContactPickerModal(picker: MentionPicker): Promise<void> {
    const stopWatching = when(
      () => picker.shouldClose,
      () => contactPicker.close(),
    )
    // Enter picks the best match. Handled here and not in the sheet, which stays mounted during its exit animation.
    const handleEnter = (event: InputEvent) => {
      if (event.inputType !== 'insertLineBreak') return
      event.preventDefault()
      if (picker.bestMatch) picker.select(picker.bestMatch)
      contactPicker.close()
    }
    document.addEventListener('beforeinput', handleEnter)
    await contactPicker.open({ picker })
    document.removeEventListener('beforeinput', handleEnter)
    stopWatching()
  },
}
