/*
 * Runs `MessagingBootstrap` against a test agora and stubbed services to check what it does with a
 * missing, usable, malformed or failing app key. Each test puts the key into storage before
 * calling `initAgora`, which reads it once at the start. Timers are faked, so retry and sign-in
 * delays pass only when a test advances them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../core/navigator/Navigator'
import { MessagingBootstrap } from './MessagingBootstrap'
import { openTestAgora } from './testing/openTestAgora'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => void vi.useRealTimers())

const createServices = (appKey?: string) => ({
  getOtherServiceToken: vi.fn(async (onAppKey: (key: string) => void) => {
    // Without a key the callback never runs, so a fetch can't start the client.
    if (appKey) onAppKey(appKey)
  }),
  initSpeech: vi.fn(async () => {}),
})

test('fetches a missing app key with retries, then starts the client and signs in', async () => {
  const { agora, storage } = await openTestAgora()
  agora.appKey = ''
  storage.removeAppKey()
  const sign = vi.spyOn(agora, 'sign')
  const services = createServices('zorvi#app')
  // Only the first call rejects. The bootstrap then waits 2,000 ms, and the second call delivers
  // the key.
  services.getOtherServiceToken.mockRejectedValueOnce('No network')
  await new MessagingBootstrap(services).initAgora()
  expect(agora.appKey).toBe('')
  await vi.advanceTimersByTimeAsync(2_000)
  await vi.waitFor(() => expect(agora.appKey).toBe('zorvi#app'))
  // `sign` is scheduled with `setTimeout` even when the delay is 0, so it needs one more timer
  // step.
  await vi.advanceTimersByTimeAsync(0)
  expect(sign).toHaveBeenCalledOnce()
})

test('gives an earlier login ten seconds to reconnect before signing in', async () => {
  const { agora, client, storage } = await openTestAgora()
  storage.setAgoraAppKey('zorvi#app')
  client.isLoginBefore = true
  const sign = vi.spyOn(agora, 'sign')
  const services = createServices('zorvi#app')
  await new MessagingBootstrap(services).initAgora()
  // The key of the messaging service is stored, but the settings for speech recognition are missing.
  expect(services.getOtherServiceToken).toHaveBeenCalledOnce()
  // 9,999 + 1 ms pins the exact limit of 10,000 ms.
  await vi.advanceTimersByTimeAsync(9_999)
  expect(sign).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(sign).toHaveBeenCalledOnce()
})

test.each(['#', 'null#app'])('offers to fetch a new app key if "%s" is stored', async (appKey) => {
  const { agora, storage } = await openTestAgora()
  storage.setAgoraAppKey(appKey)
  const init = vi.spyOn(agora, 'initSDK')
  const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
  await new MessagingBootstrap(createServices()).initAgora()
  expect(push.mock.lastCall?.[0].name).toBe('/AppKeyDialog')
  expect(init).not.toHaveBeenCalled()
})

test('deletes the stored app key if the client fails to start with it', async () => {
  const { client, storage } = await openTestAgora()
  storage.setAgoraAppKey('zorvi#old')
  // `initSDK` catches this error and resolves to false, which makes the bootstrap remove the key.
  vi.spyOn(client, 'init').mockRejectedValue(new Error('No database'))
  await new MessagingBootstrap(createServices()).initAgora()
  expect(storage.getAgoraInitAppKey()).toBe('')
})
