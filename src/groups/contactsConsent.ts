import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'

const storageKey = 'showContactListAlert'

/** `accepted` also if access was already allowed. */
export const ContactsAnswer = { none: 0, accepted: 1, declined: 2 } as const

/** The user's answer to the dialog that explains why the app asks for contacts: one of `ContactsAnswer`. */
export const contactsConsent = {
  setContactDialogShown: (answer: number): void =>
    locator.find(StorageService).storage.set(storageKey, answer),

  getContactDialogShown(): number {
    const answer = locator.find(StorageService).storage.get(storageKey)
    return typeof answer === 'number' ? answer : ContactsAnswer.none
  },
}
