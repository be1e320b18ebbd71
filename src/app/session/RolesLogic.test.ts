/*
 * Runs getOtherServiceToken against a fake back end and records what it reports, in order, in one
 * list. Each case pairs a response with the expected messaging entry and speech entry. The stored
 * app key is compared as well.
 */
import { createCipheriv, randomBytes } from 'node:crypto'
import { expect, test } from 'vitest'
import { AESCryptoUtil } from '../../core/AESCryptoUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getThirdPartySettings } from '../../model/person/ownEndpoints'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'
import { RolesLogic } from './RolesLogic'

/**
 * Puts the 16-byte IV before the ciphertext and encrypts with the cached key that RolesLogic sends
 * along. The final() call must come last, as it returns the padded end.
 */
const encryptSettings = (settings: object) => {
  const iv = randomBytes(16)
  const cipher = createCipheriv('aes-256-cbc', Buffer.from(AESCryptoUtil.getCachedRandomKey(), 'base64'), iv)
  const data = [iv, cipher.update(JSON.stringify(settings)), cipher.final()]
  return { encrypted_data: Buffer.concat(data).toString('base64') }
}
const messagingSettings = { AGORA_ORG_NAME: 'org', AGORA_APP_NAME: 'app' }
const speechSettings = { AZURE_SPEECH_SERVICE_KEY: 'key', AZURE_SPEECH_SERVICE_REGION: 'region' }

test.each([
  [200, encryptSettings({ ...messagingSettings, ...speechSettings }), 'key org#app', 'speech region key'],
  [200, encryptSettings(messagingSettings), 'key org#app', undefined],
  [200, encryptSettings(speechSettings), 'error ', 'speech region key'],
  [200, {}, 'error cannot get data', undefined],
  [503, {}, 'error get data err 503', undefined],
  [undefined, {}, 'error get data err null', undefined],
])('third-party settings with status $0: reports $2 and $3', async (status, body, ...expected) => {
  // Replaced for each case before RolesLogic looks it up, so the last check doesn't depend on the
  // service of an earlier case.
  locator.delete(StorageService)
  const storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  fakeBackend([getThirdPartySettings, () => (status === 200 ? body : new ErrorResponse(status))])
  const reported: string[] = []
  const roles = new RolesLogic({
    // push returns the new length, so this resolves to true.
    initializeRecognizer: async (region, key) => reported.push(`speech ${region} ${key}`) > 0,
  })

  await roles.getOtherServiceToken(
    (key) => reported.push(`key ${key}`),
    (reason) => reported.push(`error ${reason}`),
  )

  // The speech entry is there in time although initSpeech isn't awaited, because it calls the
  // recognizer before its first pause. The filter drops an undefined speech column.
  expect(reported).toEqual(expected.filter(Boolean))
  expect(storage.getAgoraInitAppKey()).toBe(reported[0] === 'key org#app' ? 'org#app' : '')
})
