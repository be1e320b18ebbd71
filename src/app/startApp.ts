import { reopenVerificationForm } from '../account/reopenVerificationForm'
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
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { preferredLanguage } from '../l10n/languages'
import { S } from '../l10n/S'
import { GlobalAppLinkUtils } from '../links/GlobalAppLinkUtils'
import { backendSocketUrls } from '../platform/backendSocketUrls'
import { pushService } from '../platform/notifications/pushService'
import { registerServiceWorker } from '../platform/serviceWorker/registerServiceWorker'
import { getWebStorage } from '../platform/storage/getWebStorage'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { requestPersistentStorage } from '../platform/storage/requestPersistentStorage'
import { loadEmojiFontIfMissing } from '../ui/look/loadEmojiFontIfMissing'
import { loadRobotoFont } from '../ui/look/loadRobotoFont'
import { webPageToken } from '../ui/media/web/webPageToken'
import { homePage, preloadHomePage } from './homePage'
import { renderApp } from './renderApp'
import { reopenConversation } from './reopenConversation'
import { connectSessionLifecycle } from './session/connectSessionLifecycle'
import { forgetPreviousUserOfTab } from './session/forgetPreviousUserOfTab'
import { loadPushNotifications } from './session/loadPushNotifications'
import { openUnreadableLoginDialog } from './session/openUnreadableLoginDialog'
import { showInsecurePageError, showStartupError } from './showStartupError'

/** Opens the first page as fast as possible. Code that sign-in doesn't need is loaded later. */
export async function startApp(): Promise<void> {
  if (!isSecureContext) return showInsecurePageError()
  FirebaseCrashlyticsTools.initialize()
  window.addEventListener('error', ({ error, message }) => {
    // "ResizeObserver loop" only means that the browser has postponed a notification to the next frame.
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
  // A new phone language overrides the language chosen in the app until the next start.
  window.addEventListener('languagechange', () => {
    S.load(preferredLanguage([navigator.language])).catch(reportError)
  })
  requestIdleCallback(() => {
    void loadEmojiFontIfMissing().catch(() => {})
    void registerServiceWorker(() => S.language)
    requestPersistentStorage()
    void pushService.onPermissionChange(requestPersistentStorage)
    if (locator.find(ApiProvider).token)
      void loadPushNotifications().then((firebaseApi) => firebaseApi.initToServerFCMToken())
  })
}

async function openFirstPage(): Promise<void> {
  // The token stays behind if the phone killed the app while one of Zorvi's web pages was open.
  webPageToken.remove()
  const store = new KeyValueStore({
    protectedKeys: StorageService.protectedKeys,
    onFailure: (key, error) => inAppLogUtil.logError(`Storage failed for "${key}": ${error}`),
  })
  const storage = locator.put(StorageService, () => new StorageService(store))
  const storeOpened = store.open()
  // Every request sends the device model in a header, so load it before the first one.
  const deviceInfoLoaded = DeviceUtil.init()
  // The first render needs the texts and the font, so load them while the login is being decrypted.
  const language = storage.getLanguage() || preferredLanguage(navigator.languages)
  const textsLoaded = S.load(language)
  textsLoaded.catch(() => {})
  const fontLoaded = loadRobotoFont(language)
  if (storage.getUserInfoData().id) preloadHomePage()
  await storeOpened
  await deviceInfoLoaded
  // Browsers that block site data have no IndexedDB, either.
  if (!getWebStorage('localStorage')) await import('../platform/storage/databasesInMemory')
  locator.put(EnvironmentConfig, () => new EnvironmentConfig(storage))
  backendSocketUrls.origin = Global.globalBaseUrl
  const api = locator.put(ApiProvider, () => new ApiProvider())
  locator.put(RecaptchaService, () => new RecaptchaService(Global.globalRecaptchaKey))
  locator.put(NetworkStatusManager, () => new NetworkStatusManager())
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  connectSessionLifecycle(textsLoaded)
  GlobalAppLinkUtils.onRegisterAppLinks()

  // The home page sends requests before the texts have loaded, and one of them creates the assistant's welcome message
  // in this language.
  ApiProvider.getLanguageCode = () => language
  const accessToken = storage.getLoginData().access_token
  if (accessToken) {
    api.setToken(accessToken)
    forgetPreviousUserOfTab()
    homePage.openReplacingAll()
    reopenConversation()
  } else if (store.isLocked('loginData')) {
    sessionLifecycle.openSignInPage()
    void textsLoaded.then(openUnreadableLoginDialog)
  } else {
    // A stored profile without a login means that the login couldn't be stored.
    const hasExpired = storage.getUserInfoData().id !== undefined
    storage.clearUserData()
    sessionLifecycle.openSignInPage({ hasExpired })
    reopenVerificationForm()
  }
  await textsLoaded
  await fontLoaded
  ApiProvider.getLanguageCode = () => S.language
  renderApp()
}
