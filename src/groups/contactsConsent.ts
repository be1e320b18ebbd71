import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'

const storageKey = 'showContactListAlert'

/** The user's answer to the dialog that explains why the app asks for contacts. */
export const contactsConsent = {
  /** 1 for accepted, 2 for declined. */
  setContactDialogShown: (answer: number): void =>
    locator.find(StorageService).storage.set(storageKey, answer),

  /** 0 if the user hasn't answered yet. */
  getContactDialogShown(): number {
    const answer = locator.find(StorageService).storage.get(storageKey)
    return typeof answer === 'number' ? answer : 0
  },
}
