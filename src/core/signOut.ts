import { ApiProvider } from './ApiProvider'
import { currentUserId } from './currentUserId'
import { locator } from './ServiceLocator'
import { type SignOutOptions, session } from './Session'

/** The user wants to go, or has signed in elsewhere. Whoever calls it shows that it takes a moment. */
export async function signOut(release: SignOutOptions = { deleteAccount: false }): Promise<void> {
  const api = locator.find(ApiProvider)
  const userId = currentUserId()
  api.setIsLoggingOut()
  api.clearToken()
  await session.cleanUpSession(release)
  session.openSignInPage()
  if (release.deleteAccount) await session.eraseLocalData(userId)
}
