import { AESCryptoUtil } from '../../core/AESCryptoUtil'
import { ApiProvider } from '../../core/ApiProvider'
import { JsonFields } from '../../core/json/JsonFields'
import { ThirdSDKModel } from '../../core/records/ThirdSDKModel'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'

/** The cloud speech recogniser, as far as it is needed here. */
interface Speech {
  initializeRecognizer(region: string, subscriptionKey: string): Promise<boolean>
}

/** Asks the back end what the user may do, and for the settings of the outside services. */
export class RolesLogic {
  constructor(private readonly speech: Speech) {}

  onReady(): void {
    void this.getFeatureAccess()
  }

  async getFeatureAccess(): Promise<void> {
    const { status, body } = await locator.find(ApiProvider).get('/api/feature/access')
    if (status !== 200) return
    const codes = new JsonFields(body)
      .list('features')
      ?.map((item) => new JsonFields(item).text('feature_code'))
    const storage = locator.find(StorageService)
    if (codes?.includes('canary_release') && !storage.getRolesNewUi()) storage.setRolesNewUi(false)
  }

  /** `onAppKey` gets the key of the messaging service, `onError` the reason why there is none. */
  async getOtherServiceToken(
    onAppKey: (appKey: string) => void,
    onError: (reason: string) => void = () => {},
  ): Promise<void> {
    const { status, body } = await locator
      .find(ApiProvider)
      .post('/api/security/parameter', { public_key: AESCryptoUtil.getCachedRandomKey() })
    if (!status || status < 200 || status > 299) return onError(`get data err ${status ?? null}`)
    if (typeof body?.encrypted_data !== 'string') return onError('cannot get data')

    const text = await AESCryptoUtil.decryptAES256CBCSeparate(body.encrypted_data)
    const settings = ThirdSDKModel.fromJson(JSON.parse(text))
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
    console.debug(isReady ? '语音服务初始化成功' : '用户拒绝麦克风权限')
  }
}

session.owns(RolesLogic)
