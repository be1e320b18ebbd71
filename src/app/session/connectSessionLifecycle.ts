import { replaceAllWithLoginPage } from '../../account/loginPage'
import { ApiProvider } from '../../core/ApiProvider'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { pushService } from '../../platform/notifications/pushService'
import { homePage, preloadHomePage } from '../homePage'
import { deleteLocalUserDataAndReload } from './deleteLocalUserDataAndReload'
import { forgetPreviousUserOfTab } from './forgetPreviousUserOfTab'
import { loadPushNotifications } from './loadPushNotifications'

/** Connects the session to higher layers, and reloads the app when another tab signs out or switches users. */
export function connectSessionLifecycle(textsLoaded: Promise<void>): void {
  const { storage } = locator.find(StorageService)
  sessionLifecycle.openSignInPage = async ({ hasExpired } = { hasExpired: false }) => {
    replaceAllWithLoginPage()
    if (!hasExpired) return
    // At startup, the session may turn out to be expired before the texts have loaded.
    await textsLoaded
    showInfoToast(S.current.sessionExpiredPleaseLogInAgain)
  }
  sessionLifecycle.openHomePage = async () => {
    // Storing the login takes a moment, because it's encrypted first. A reload would lose it until then.
    await LoadingUtil.showWhile(storage.saved)
    forgetPreviousUserOfTab()
    homePage.openReplacingAll()
  }
  sessionLifecycle.preloadHomePage = preloadHomePage
  locator.find(StorageService).onLoginStored = async () => {
    if (locator.find(ApiProvider).token) await (await loadPushNotifications()).initToServerFCMToken()
  }
  sessionLifecycle.unregisterPushToken = async (authorization) => {
    if (authorization) await (await loadPushNotifications()).cleanFcmToken(authorization)
  }
  sessionLifecycle.onSignOut(() => pushService.clearNotification())
  sessionLifecycle.deleteLocalUserDataAndReload = deleteLocalUserDataAndReload

  // Another tab has signed out or in as another user, so everything on this page is outdated.
  storage.onExternalChange(() => {
    const accessToken = locator.find(StorageService).getLoginData().access_token
    const storedToken = accessToken ? `Bearer ${accessToken}` : undefined
    if (storedToken !== locator.find(ApiProvider).token) location.reload()
  })
}
