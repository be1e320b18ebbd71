import { reopenForm } from '../account/reopenForm'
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
import { keepAppOffline } from '../platform/serviceWorker/keepAppOffline'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { keepData } from '../platform/storage/keepData'
import { siteStorage } from '../platform/storage/siteStorage'
import { showEmoji } from '../ui/look/showEmoji'
import { showInRoboto } from '../ui/look/showInRoboto'
import { pageToken } from '../ui/media/web/pageToken'
import { mainTabPage, preloadMainTabPage } from './mainTabPage'
import { reopenConversation } from './reopenConversation'
import { showRoot } from './root'
import { connectSession } from './session/connectSession'
import { notifications } from './session/notifications'
import { openLockedLoginDialog } from './session/openLockedLoginDialog'
import { showStartFailure } from './showStartFailure'

/** Up to the first page. Whatever the sign-in doesn't need comes after it, or with the page that needs it. */
export async function start(): Promise<void> {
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
    showStartFailure()
    return
  }
  // Until the next start, the phone's new language comes before the one chosen here.
  window.addEventListener('languagechange', () => {
    S.load(preferredLanguage([navigator.language])).catch(reportError)
  })
  requestIdleCallback(() => {
    void showEmoji().catch(() => {})
    void keepAppOffline(() => S.language)
    keepData()
    void pushService.onPermissionChange(keepData)
    if (locator.find(ApiProvider).token) void notifications().then((own) => own.initToServerFCMToken())
  })
}

async function openFirstPage(): Promise<void> {
  // Still there when the phone has stopped the app while one of the product's pages was open.
  pageToken.takeBack()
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
  const font = showInRoboto(language)
  if (storage.getUserInfoData().id) preloadMainTabPage()
  await opened
  await device
  if (!siteStorage('localStorage')) await import('../platform/storage/databasesInMemory')
  locator.put(EnvironmentConfig, () => new EnvironmentConfig(storage))
  backendSockets.origin = Global.globalBaseUrl
  const api = locator.put(ApiProvider, () => new ApiProvider())
  locator.put(RecaptchaService, () => new RecaptchaService(Global.globalRecaptchaKey))
  locator.put(NetworkStatusManager, () => new NetworkStatusManager())
  locator.put(AnalyticsManager, () => new AnalyticsManager())
  connectSession(texts)
  GlobalAppLinkUtils.onRegisterAppLinks()

  // The home page asks for things, a welcome among them, while the texts are still on their way.
  ApiProvider.getLanguageCode = () => language
  const accessToken = storage.getLoginData().access_token
  if (accessToken) api.setToken(accessToken)
  if (accessToken) {
    mainTabPage.openAlone()
    reopenConversation()
  } else if (store.isLocked('loginData')) {
    session.openSignIn()
    void texts.then(openLockedLoginDialog)
  } else {
    // Somebody was signed in, but the phone could not keep the login.
    const hasExpired = storage.getUserInfoData().id !== undefined
    storage.forgetUser()
    session.openSignIn({ hasExpired })
    reopenForm()
  }
  await texts
  await font
  ApiProvider.getLanguageCode = () => S.language
  showRoot()
}
