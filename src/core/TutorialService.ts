import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

/** Which one-time guides the user has seen on this phone. */
export const TutorialService = {
  hasShownTutorial: (id: string): boolean =>
    locator.find(StorageService).storage.get(`tutorial_shown_${id}`) === true,

  markTutorialAsShown: (id: string): void =>
    locator.find(StorageService).storage.set(`tutorial_shown_${id}`, true),
}
