import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'

/** The signed-in user's back-end id, empty when nobody is signed in. */
export const currentUserId = () => locator.maybeFind(StorageService)?.getUserInfoData().id ?? ''
