import { anyAsText, type Decoded, recordOf } from '../json/Codec'

/** Keys and ids of the outside services, handed out by the back end at run time. All of them are secrets. */
export const ThirdSDKModel = recordOf({
  AZURE_SPEECH_SERVICE_KEY: anyAsText,
  AZURE_SPEECH_SERVICE_REGION: anyAsText,
  AGORA_APP_ID: anyAsText,
  AGORA_APP_CERTIFICATE: anyAsText,
  AGORA_ORG_NAME: anyAsText,
  AGORA_APP_NAME: anyAsText,
  TENCENT_APP_ID: anyAsText,
  TENCENT_SECRET_ID: anyAsText,
  TENCENT_SECRET_KEY: anyAsText,
})
export type ThirdSDKModel = Decoded<typeof ThirdSDKModel>
