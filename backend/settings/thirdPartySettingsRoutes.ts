import { createCipheriv, randomBytes } from 'node:crypto'
import { getThirdPartySettings } from '../../src/model/person/ownEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'

/** Fake keys, because the app's messaging, call and speech services are fake as well. */
export const fakeServiceKeys = {
  AZURE_SPEECH_SERVICE_KEY: 'local-speech',
  AZURE_SPEECH_SERVICE_REGION: 'local',
  AGORA_APP_ID: 'local-calls',
  AGORA_APP_CERTIFICATE: 'local-calls',
  AGORA_ORG_NAME: 'zorvi',
  AGORA_APP_NAME: 'local',
  TENCENT_APP_ID: '1000',
  TENCENT_SECRET_ID: 'local-speech',
  TENCENT_SECRET_KEY: 'local-speech',
}

/** Returns the keys of external services, encrypted with a key that the app sends. */
export function thirdPartySettingsRoutes(backend: Backend): void {
  serve(backend, getThirdPartySettings, ({ public_key }) => {
    const key = Buffer.from(public_key, 'base64')
    if (key.length !== 32) throw new HttpError(400, 'The key must be 32 bytes in Base64.')
    const iv = randomBytes(16)
    const cipher = createCipheriv('aes-256-cbc', key, iv)
    const data = [iv, cipher.update(JSON.stringify(fakeServiceKeys)), cipher.final()]
    return { encrypted_data: Buffer.concat(data).toString('base64') }
  })
}
