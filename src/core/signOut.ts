import { ApiProvider } from './ApiProvider'
import { currentUserId } from './currentUserId'
import { locator } from './ServiceLocator'
import { type SignOutOptions, sessionLifecycle } from './SessionLifecycle'

/**
 * Signs out on the user's request, or if the session has become invalid. Callers show a loading indicator if the user
 * has to wait.
 */
export async function signOut(options: SignOutOptions = { deleteAccount: false }): Promise<void> {
  const api = locator.find(ApiProvider)
  const userId = currentUserId()
  api.setIsLoggingOut()
  api.clearToken()
  await sessionLifecycle.cleanUpSession(options)
  sessionLifecycle.openSignInPage()
  if (options.deleteAccount) await sessionLifecycle.deleteLocalUserDataAndReload(userId)
}
