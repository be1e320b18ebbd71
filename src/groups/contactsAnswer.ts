import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'

const key = 'showContactListAlert'

/** What the user answered when the app explained why it wants to see the phone's contacts. */
export const contactsAnswer = {
  /** 1 accepted, or allowed already; 2 declined. */
  setContactDialogShown: (answer: number): void => locator.find(StorageService).storage.set(key, answer),

  /** 0 while the user has never answered. */
  getContactDialogShown(): number {
    const answer = locator.find(StorageService).storage.get(key)
    return typeof answer === 'number' ? answer : 0
  },
}
