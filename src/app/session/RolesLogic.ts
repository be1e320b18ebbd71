import { AESCryptoUtil } from '../../core/AESCryptoUtil'
import { ask } from '../../core/api/ask'
import { parseJson } from '../../core/json/Codec'
import { ThirdSDKModel } from '../../core/records/ThirdSDKModel'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { getThirdPartySettings } from '../../model/person/ownEndpoints'

/** Stored flag for the canary release's new UI. Nothing reads it at the moment. */
const newUiKey = 'rolesNewUi'

/** The part of the cloud speech recognizer that is needed here. */
interface SpeechInitializer {
  initializeRecognizer(region: string, subscriptionKey: string): Promise<boolean>
}

/**
 * Fetches the settings of third-party services (messaging, speech recognition) from the back end and handles the
 * user's feature flags.
 */
export class RolesLogic {
  constructor(private readonly speech: SpeechInitializer) {}

  /** Makes sure that the new UI's flag is stored if the user takes part in the canary release. */
  storeNewUiFlag(features: ReadonlySet<string>): void {
    const { storage } = locator.find(StorageService)
    if (features.has('canary_release') && !storage.getBoolean(newUiKey)) storage.set(newUiKey, false)
  }

  /** Calls `onAppKey` with the key of the messaging service, or `onError` with the reason why there is none. */
  async getOtherServiceToken(
    onAppKey: (appKey: string) => void,
    onError: (reason: string) => void = () => {},
  ): Promise<void> {
    const { data, status } = await ask(getThirdPartySettings, {
      public_key: AESCryptoUtil.getCachedRandomKey(),
    })
    if (!data) return onError(`get data err ${status ?? null}`)
    if (!data.encrypted_data) return onError('cannot get data')

    const text = await AESCryptoUtil.decryptAES256CBCSeparate(data.encrypted_data)
    const settings = ThirdSDKModel.read(parseJson(text)) ?? {}
    const storage = locator.find(StorageService)
    storage.setThirdSDKData(text)

    const { AGORA_ORG_NAME, AGORA_APP_NAME, AZURE_SPEECH_SERVICE_KEY, AZURE_SPEECH_SERVICE_REGION } = settings
    if (AGORA_ORG_NAME && AGORA_APP_NAME) {
      const appKey = `${AGORA_ORG_NAME}#${AGORA_APP_NAME}`
      storage.setAgoraAppKey(appKey)
      onAppKey(appKey)
    } else {
      onError('')
    }
    if (AZURE_SPEECH_SERVICE_KEY && AZURE_SPEECH_SERVICE_REGION) {
      void this.initSpeech(AZURE_SPEECH_SERVICE_KEY, AZURE_SPEECH_SERVICE_REGION)
    }
  }

  async initSpeech(subscriptionKey: string, region: string): Promise<void> {
    const isReady = await this.speech.initializeRecognizer(region, subscriptionKey)
    console.debug(isReady ? 'Speech recognition is ready.' : 'Speech recognition is not available.')
  }
}

sessionLifecycle.removeOnSignOut(RolesLogic)
sessionLifecycle.onSignOut(() => locator.find(StorageService).storage.set(newUiKey, true))
