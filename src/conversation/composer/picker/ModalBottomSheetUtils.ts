import { page } from '../../../core/navigator/page'
import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { ContactPicker } from './ContactPicker'
import { ContactPickerModal } from './ContactPickerModal'

const contactPicker = page('/ContactPickerModal', () => ContactPickerModal, { kind: 'sheet' })

export const ModalBottomSheetUtils = {
  /**
   * Lets the user choose whom to mention. Resolves when the sheet is closed; then `selected` tells who it was and
   * `query` what they had looked for. `takeTyped` gives what was typed before the sheet had the keyboard.
   */
  async showContactPickerModal(
    administrator: GroupUserBean | undefined,
    contacts: readonly GroupUserBean[],
    takeTyped: () => string,
  ): Promise<ContactPicker> {
    const picker = new ContactPicker(administrator, contacts)
    await contactPicker.open({ picker, takeTyped })
    return picker
  },
}
