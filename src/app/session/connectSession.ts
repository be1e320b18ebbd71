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
import { erasePhone } from './erasePhone'
import { notifications } from './notifications'

/** Gives the session what it needs of the rooms above it, and lets it follow the other tabs. */
export function connectSession(texts: Promise<void>): void {
  const { storage } = locator.find(StorageService)
  session.openSignIn = async ({ hasExpired } = { hasExpired: false }) => {
    openLoginPage()
    if (!hasExpired) return
    // At the start of the app this may come before the texts.
    await texts
    showInfoToast(S.current.sessionExpiredPleaseLogInAgain)
  }
  session.openHome = async () => {
    // The login is encrypted on its way to the disk, where a reload has to find it.
    await LoadingUtil.during(storage.saved)
    mainTabPage.openAlone()
  }
  session.prepareHome = preloadMainTabPage
  locator.find(StorageService).onLoginStored = async () => {
    if (locator.find(ApiProvider).token) await (await notifications()).initToServerFCMToken()
  }
  session.withdrawPushToken = async (authorization) => {
    if (authorization) await (await notifications()).cleanFcmToken(authorization)
  }
  session.onRelease(() => pushService.clearNotification())
  session.erasePhone = erasePhone

  // Signed out or in as somebody else in another tab: nothing on this page is right any more.
  storage.onChangeElsewhere(() => {
    const accessToken = locator.find(StorageService).getLoginData().access_token
    if ((accessToken ? `Bearer ${accessToken}` : undefined) !== locator.find(ApiProvider).token) {
      location.reload()
    }
  })
}
