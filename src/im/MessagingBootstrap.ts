import { inAppLogUtil } from '../core/inAppLogUtil'
import { page } from '../core/navigator/page'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from './AgoraLogic'

const appKeyDialog = page(
  '/AppKeyDialog',
  async () => (await import('./connection/AppKeyDialog')).AppKeyDialog,
  { kind: 'dialog' },
)

/** How long an earlier login may take to reconnect by itself before the user is signed in again. */
const autoLoginTimeout = 10_000

const minRetryDelay = 2_000
const maxRetryDelay = 30_000

/** Fetches the settings of third-party services from the back end. */
interface ThirdPartyServices {
  getOtherServiceToken(onAppKey: (appKey: string) => void, onError?: (reason: string) => void): Promise<void>
  initSpeech(subscriptionKey: string, region: string): Promise<void>
}

/** Starts the messaging client of the registered `AgoraLogic` when the home page opens. */
export class MessagingBootstrap {
  private timer: ReturnType<typeof setTimeout> | undefined
  private isStopped = false

  constructor(private readonly services: ThirdPartyServices) {}

  async initAgora(): Promise<void> {
    await sessionLifecycle.signOutCleanup
    if (this.isStopped) return
    const storage = locator.find(StorageService)
    const appKey = storage.getAgoraInitAppKey()
    if (appKey === '') return this.fetchAppKeyWithRetry()
    const { AZURE_SPEECH_SERVICE_KEY, AZURE_SPEECH_SERVICE_REGION } = storage.getThirdSDKData()
    const hasSpeechSettings = AZURE_SPEECH_SERVICE_KEY && AZURE_SPEECH_SERVICE_REGION
    if (hasSpeechSettings) {
      void this.services.initSpeech(AZURE_SPEECH_SERVICE_KEY, AZURE_SPEECH_SERVICE_REGION)
    } else {
      // Fetches the missing speech settings in the background. Messaging starts with the stored app key.
      this.services.getOtherServiceToken(() => {}).catch(() => {})
    }
    await this.loadAppKey(appKey)
  }

  /** Call this when the home page closes. */
  stop(): void {
    this.isStopped = true
    clearTimeout(this.timer)
  }

  /** Starts the client with this key, and signs the user in. */
  private async loadAppKey(appKey: string): Promise<void> {
    const agora = locator.maybeFind(AgoraLogic)
    if (this.isStopped || !agora) return
    const isInvalidKey = appKey === '#' || appKey.includes('null')
    if (isInvalidKey) return this.promptForNewAppKey()
    if (!(await agora.initSDK(appKey))) {
      locator.find(StorageService).removeAppKey()
      return
    }
    if (this.isStopped) return
    // An earlier login usually reconnects by itself.
    this.timer = setTimeout(() => agora.sign(), agora.client.isLoginBefore ? autoLoginTimeout : 0)
  }

  /** Fetches the app key and starts the client. Retries with exponential backoff, because the client needs the key. */
  private fetchAppKeyWithRetry(retryDelay = minRetryDelay): Promise<void> {
    return this.fetchAppKey((reason) => {
      if (this.isStopped) return
      inAppLogUtil.logError(`Messaging has no key yet: ${reason}`)
      const nextDelay = Math.min(retryDelay * 2, maxRetryDelay)
      this.timer = setTimeout(() => void this.fetchAppKeyWithRetry(nextDelay), retryDelay)
    })
  }

  private async fetchAppKey(onError?: (reason: string) => void): Promise<void> {
    const onAppKey = (appKey: string) => {
      appKeyDialog.close()
      void this.loadAppKey(appKey)
    }
    try {
      await this.services.getOtherServiceToken(onAppKey, onError)
    } catch (error) {
      onError?.(String(error))
    }
  }

  private promptForNewAppKey(): void {
    void appKeyDialog.open({ onConfirm: () => void this.fetchAppKey() })
  }
}
