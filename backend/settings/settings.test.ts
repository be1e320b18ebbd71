/*
 * Tests the encrypted service keys and the version check through the real routes, without opening
 * a port. Each test signs in to an app with a new store, so nothing that one test announces can
 * reach the other.
 */
import { expect, test } from 'vitest'
import { AESCryptoUtil } from '../../src/core/AESCryptoUtil'
import { createApp } from '../createApp'
import { Store } from '../Store'
import { fakeServiceKeys } from './thirdPartySettingsRoutes'

async function signIn() {
  const app = createApp(new Store(), { skipsDelays: true })
  const payload = { email: 'ana@zorvi.test', password: 'zorvi-demo-1' }
  const login = await app.inject({ method: 'POST', url: '/api/auth/token_by_email', payload })
  const headers = { authorization: `Bearer ${login.json().access_token}` }
  // The returned function keeps the app and the token, so all requests made with it share one
  // session and one store.
  return async (method: 'GET' | 'POST' | 'PUT', url: string, payload?: object) => {
    const reply = await app.inject({ method, url, payload, headers })
    // Parsing an empty body as JSON would throw, so an empty body is returned as it is.
    return { status: reply.statusCode, body: reply.body && reply.json() }
  }
}

test('encrypts service keys, which the app can decrypt unless they are damaged', async () => {
  const ask = await signIn()
  const { body } = await ask('POST', '/api/security/parameter', {
    public_key: AESCryptoUtil.getCachedRandomKey(),
  })

  expect(JSON.parse(await AESCryptoUtil.decryptAES256CBCSeparate(body.encrypted_data))).toEqual(
    fakeServiceKeys,
  )
  // Cutting 24 Base64 characters removes 16 to 18 bytes, so at least the last AES block, which
  // holds the padding, is gone.
  for (const damaged of ['?', 'c2hvcnQ=', body.encrypted_data.slice(0, -24)]) {
    await expect(AESCryptoUtil.decryptAES256CBCSeparate(damaged)).rejects.toThrow(/^Decryption failed: /)
  }
  expect((await ask('POST', '/api/security/parameter', { public_key: 'short' })).status).toBe(400)
})

test('offers a new version, except to users who already have it', async () => {
  const ask = await signIn()
  const check = async (version: string) =>
    (await ask('GET', `/api/version/check?current_version=${version}`)).body.has_new_version

  // Has to come before the announcement, because the store has no release yet.
  expect(await check('1.0.0')).toBe(false)
  await ask('PUT', '/dev/latest-version', { version_name: '2.0.0', download_url: '/', force_update: true })
  expect([await check('1.0.0'), await check('2.0.0')]).toEqual([true, false])
})
