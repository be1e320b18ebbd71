import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'

const storageKey = 'showContactListAlert'

/** What the user answered when the app explained why it wants to see the phone's contacts. */
export const contactsConsent = {
  /** 1 accepted, or allowed already; 2 declined. */
  setContactDialogShown: (answer: number): void =>
    locator.find(StorageService).storage.set(storageKey, answer),

  /** 0 while the user has never answered. */
  getContactDialogShown(): number {
    const answer = locator.find(StorageService).storage.get(storageKey)
    return typeof answer === 'number' ? answer : 0
  },
}
