import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../core/navigator/Navigator'
import { MessagingBootstrap } from './MessagingBootstrap'
import { openTestAgora } from './testing/openTestAgora'

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }))
afterEach(() => void vi.useRealTimers())

const services = (appKey?: string) => ({
  getOtherServiceToken: vi.fn(async (onAppKey: (key: string) => void) => {
    if (appKey) onAppKey(appKey)
  }),
  initSpeech: vi.fn(async () => {}),
})

test('fetches a missing key, however often that takes, starts the client with it, and signs in', async () => {
  const { agora, storage } = await openTestAgora()
  agora.appKey = ''
  storage.removeAppKey()
  const sign = vi.spyOn(agora, 'sign')
  const outside = services('zorvi#app')
  outside.getOtherServiceToken.mockRejectedValueOnce('No network')
  await new MessagingBootstrap(outside).initAgora()
  expect(agora.appKey).toBe('')
  await vi.advanceTimersByTimeAsync(2_000)
  await vi.waitFor(() => expect(agora.appKey).toBe('zorvi#app'))
  await vi.advanceTimersByTimeAsync(0)
  expect(sign).toHaveBeenCalledOnce()
})

test('leaves a login of an earlier run ten seconds to connect, and asks for the speech settings that it lacks', async () => {
  const { agora, client, storage } = await openTestAgora()
  storage.setAgoraAppKey('zorvi#app')
  client.isLoginBefore = true
  const sign = vi.spyOn(agora, 'sign')
  const outside = services('zorvi#app')
  await new MessagingBootstrap(outside).initAgora()
  expect(outside.getOtherServiceToken).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(9_999)
  expect(sign).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(sign).toHaveBeenCalledOnce()
})

test.each(['#', 'null#app'])('asks for another key in place of "%s"', async (appKey) => {
  const { agora, storage } = await openTestAgora()
  storage.setAgoraAppKey(appKey)
  const init = vi.spyOn(agora, 'initSDK')
  const push = vi.spyOn(navigator, 'push').mockResolvedValue(undefined)
  await new MessagingBootstrap(services()).initAgora()
  expect(push.mock.lastCall?.[0].name).toBe('/AppKeyDialog')
  expect(init).not.toHaveBeenCalled()
})

test('forgets a key with which the client does not start', async () => {
  const { client, storage } = await openTestAgora()
  storage.setAgoraAppKey('zorvi#old')
  vi.spyOn(client, 'init').mockRejectedValue(new Error('No database'))
  await new MessagingBootstrap(services()).initAgora()
  expect(storage.getAgoraInitAppKey()).toBe('')
})
