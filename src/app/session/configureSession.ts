import { openLoginPage } from '../../account/loginPage'
import { ApiProvider } from '../../core/ApiProvider'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { pushService } from '../../platform/notifications/pushService'
import { mainTabPage, preloadMainTabPage } from '../mainTabPage'
import { deleteLocalUserData } from './deleteLocalUserData'
import { loadNotifications } from './loadNotifications'

/** Gives the session what it needs of the rooms above it, and lets it follow the other tabs. */
export function configureSession(texts: Promise<void>): void {
  const { storage } = locator.find(StorageService)
  session.openSignInPage = async ({ hasExpired } = { hasExpired: false }) => {
    openLoginPage()
    if (!hasExpired) return
    // At the start of the app this may come before the texts.
    await texts
    showInfoToast(S.current.sessionExpiredPleaseLogInAgain)
  }
  session.openHomePage = async () => {
    // The login is encrypted on its way to the disk, where a reload has to find it.
    await LoadingUtil.showWhile(storage.saved)
    mainTabPage.openReplacingAll()
  }
  session.preloadHomePage = preloadMainTabPage
  locator.find(StorageService).onLoginStored = async () => {
    if (locator.find(ApiProvider).token) await (await loadNotifications()).initToServerFCMToken()
  }
  session.unregisterPushToken = async (authorization) => {
    if (authorization) await (await loadNotifications()).cleanFcmToken(authorization)
  }
  session.onSignOut(() => pushService.clearNotification())
  session.eraseLocalData = deleteLocalUserData

  // Signed out or in as somebody else in another tab: nothing on this page is right any more.
  storage.onExternalChange(() => {
    const accessToken = locator.find(StorageService).getLoginData().access_token
    if ((accessToken ? `Bearer ${accessToken}` : undefined) !== locator.find(ApiProvider).token) {
      location.reload()
    }
  })
}
