import { currentUserId } from '../../core/currentUserId'
import { appLinks } from '../../platform/appLinks/appLinks'
import { getWebStorage } from '../../platform/storage/getWebStorage'

const userIdKey = 'zorvi.tabUser'

/**
 * Clears this tab's sessionStorage if another user was signed in here before, so that this one doesn't get the report
 * or chat they had open, or the referral link they couldn't redeem. Call this before the home page opens.
 */
export function forgetPreviousUserOfTab(): void {
  const tabStorage = getWebStorage('sessionStorage')
  const previousUserId = tabStorage?.getItem(userIdKey)
  const userId = currentUserId()
  if (previousUserId && previousUserId !== userId) {
    // This link was waiting for the sign-in.
    const { pendingLink } = appLinks
    tabStorage?.clear()
    appLinks.pendingLink = pendingLink
  }
  tabStorage?.setItem(userIdKey, userId)
}
