import { reopenAccountForm } from '../account/reopenAccountForm'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider } from '../core/ApiProvider'
import { DeviceUtil } from '../core/DeviceUtil'
import { EnvironmentConfig } from '../core/environment/EnvironmentConfig'
import { Global } from '../core/environment/Global'
import { FirebaseCrashlyticsTools } from '../core/FirebaseCrashlyticsTools'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { NetworkStatusManager } from '../core/NetworkStatusManager'
import { RecaptchaService } from '../core/RecaptchaService'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { preferredLanguage } from '../l10n/languages'
import { S } from '../l10n/S'
import { GlobalAppLinkUtils } from '../links/GlobalAppLinkUtils'
import { backendSockets } from '../platform/backendSockets'
import { pushService } from '../platform/notifications/pushService'
import { registerServiceWorker } from '../platform/serviceWorker/registerServiceWorker'
import { getWebStorage } from '../platform/storage/getWebStorage'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { requestPersistentStorage } from '../platform/storage/requestPersistentStorage'
import { loadEmojiFontIfMissing } from '../ui/look/loadEmojiFontIfMissing'
import { loadRobotoFont } from '../ui/look/loadRobotoFont'
import { webPageToken } from '../ui/media/web/webPageToken'
import { mainTabPage, preloadMainTabPage } from './mainTabPage'
import { renderApp } from './renderApp'
import { reopenConversation } from './reopenConversation'
import { configureSession } from './session/configureSession'
import { loadNotifications } from './session/loadNotifications'
import { openUnreadableLoginDialog } from './session/openUnreadableLoginDialog'
import { showStartupError } from './showStartupError'

/** Up to the first page. Whatever the sign-in doesn't need comes after it, or with the page that needs it. */
export async function startApp(): Promise<void> {
  FirebaseCrashlyticsTools.initialize()
  window.addEventListener('error', ({ error, message }) => {
    // So the browser says that it puts a measurement off to the next frame, which is no error.
    if (!message.startsWith('ResizeObserver loop'))
      FirebaseCrashlyticsTools.recordError(error ?? message, 'PlatformDispatcher')
  })
  window.addEventListener('unhandledrejection', ({ reason }) =>
    FirebaseCrashlyticsTools.recordError(reason, 'Isolate.current'),
  )
  try {
    await openFirstPage()
  } catch (error) {
    reportError(error)
    showStartupError()
    return
  }
  // Until the next start, the phone's new language comes before the one chosen here.
  window.addEventListener('languagechange', () => {
    S.load(preferredLanguage([navigator.language])).catch(reportError)
  })
  requestIdleCallback(() => {
    void loadEmojiFontIfMissing().catch(() => {})
    void registerServiceWorker(() => S.language)
    requestPersistentStorage()
    void pushService.onPermissionChange(requestPersistentStorage)
    if (locator.find(ApiProvider).token) void loadNotifications().then((own) => own.initToServerFCMToken())
  })
}

async function openFirstPage(): Promise<void> {
  // Still there when the phone has stopped the app while one of the product's pages was open.
  webPageToken.remove()
  const store = new KeyValueStore({
    protectedKeys: StorageService.protectedKeys,
    onFailure: (key, error) => inAppLogUtil.logError(`The phone does not keep "${key}": ${error}`),
  })
  const storage = locator.put(StorageService, () => new StorageService(store))
  const opened = store.open()
  // Each request names it, from the first one on.
  const device = DeviceUtil.init()
  // The first drawing waits for them, so they come while the login is being decrypted.
  const language = storage.getLanguage() || preferredLanguage(navigator.languages)
  const texts = S.load(language)
  texts.catch(() => {})
  const font = loadRobotoFont(language)
  if (storage.getUserInfoData().id) preloadMainTabPage()
  await opened
  await device
  if (!getWebStorage('localStorage')) await import('../platform/storage/databasesInMemory')
  locator.put(EnvironmentConfig, () => new EnvironmentConfig(storage))
  backendSockets.origin = Global.globalBaseUrl
  const api = locator.put(ApiProvider, () => new ApiProvider())
  locator.put(RecaptchaService, () => new RecaptchaService(Global.globalRecaptchaKey))
  locator.put(NetworkStatusManager, () => new NetworkStatusManager())
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  configureSession(texts)
  GlobalAppLinkUtils.onRegisterAppLinks()

  // The home page asks for things, a welcome among them, while the texts are still on their way.
  ApiProvider.getLanguageCode = () => language
  const accessToken = storage.getLoginData().access_token
  if (accessToken) api.setToken(accessToken)
  if (accessToken) {
    mainTabPage.openReplacingAll()
    reopenConversation()
  } else if (store.isLocked('loginData')) {
    session.openSignInPage()
    void texts.then(openUnreadableLoginDialog)
  } else {
    // Somebody was signed in, but the phone could not keep the login.
    const hasExpired = storage.getUserInfoData().id !== undefined
    storage.clearUserData()
    session.openSignInPage({ hasExpired })
    reopenAccountForm()
  }
  await texts
  await font
  ApiProvider.getLanguageCode = () => S.language
  renderApp()
}
