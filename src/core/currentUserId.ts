import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

/** The signed-in user's back-end id, empty when nobody is signed in. */
export const currentUserId = () => locator.maybeFind(StorageService)?.getUserInfoData().id ?? ''
