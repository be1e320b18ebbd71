import { coercedText, type Decoded, recordOf } from '../json/Codec'

/** Keys and ids of the outside services, which the back end provides at run time. All of them are secrets. */
export const ThirdSDKModel = recordOf({
  AZURE_SPEECH_SERVICE_KEY: coercedText,
  AZURE_SPEECH_SERVICE_REGION: coercedText,
  AGORA_APP_ID: coercedText,
  AGORA_APP_CERTIFICATE: coercedText,
  AGORA_ORG_NAME: coercedText,
  AGORA_APP_NAME: coercedText,
  TENCENT_APP_ID: coercedText,
  TENCENT_SECRET_ID: coercedText,
  TENCENT_SECRET_KEY: coercedText,
})
export type ThirdSDKModel = Decoded<typeof ThirdSDKModel>
