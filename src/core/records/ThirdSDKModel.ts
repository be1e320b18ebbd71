import { JsonFields } from '../json/JsonFields'

const keys = [
  'AZURE_SPEECH_SERVICE_KEY',
  'AZURE_SPEECH_SERVICE_REGION',
  'AGORA_APP_ID',
  'AGORA_APP_CERTIFICATE',
  'AGORA_ORG_NAME',
  'AGORA_APP_NAME',
  'TENCENT_APP_ID',
  'TENCENT_SECRET_ID',
  'TENCENT_SECRET_KEY',
] as const

/** Keys and ids of the outside services, handed out by the back end at run time. All of them are secrets. */
export type ThirdSDKModel = { [key in (typeof keys)[number]]?: string }

export const ThirdSDKModel = {
  fromJson(json: unknown): ThirdSDKModel {
    const fields = new JsonFields(json)
    return Object.fromEntries(keys.map((key) => [key, fields.anyAsText(key)]))
  },
}
