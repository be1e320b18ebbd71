// @vitest-environment jsdom
import { observable, runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { offerTeenModeWhenIdle } from './offerTeenModeWhenIdle'

const home = page('/MainTabPage', () => () => null)
const chat = page('/GroupChatMessagePage', () => () => null)
const openPageNames = () => navigator.stack.map(({ name }) => name)

test('offers teen mode on the home page once the chats have loaded, but never on top of an open chat', async () => {
  vi.useFakeTimers()
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  const agora = locator.put(AgoraLogic, () => observable({ listLoaded: false }) as AgoraLogic)
  home.openReplacingAll()
  void offerTeenModeWhenIdle()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(openPageNames()).toEqual(['/MainTabPage'])
  runInAction(() => {
    agora.listLoaded = true
  })
  await vi.advanceTimersByTimeAsync(500)
  void chat.open()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(openPageNames()).toEqual(['/MainTabPage', '/GroupChatMessagePage'])
  navigator.pop()
  await vi.advanceTimersByTimeAsync(2000)
  expect(openPageNames()).toEqual(['/MainTabPage', '/TeenModeDialog'])

  // A pending offer must not be shown to the next user.
  locator.find(TeenModeLogic).reset()
  void offerTeenModeWhenIdle()
  sessionLifecycle.removeControllers()
  home.openReplacingAll()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(openPageNames()).toEqual(['/MainTabPage'])
})

test('while teen mode is on, doesn’t offer it or accept a new passcode', async () => {
  vi.useFakeTimers()
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  locator.put(AgoraLogic, () => observable({ listLoaded: true }) as AgoraLogic)
  const teenMode = locator.put(TeenModeLogic, () => new TeenModeLogic())
  expect(teenMode.setIsOpenTeenMode(true, '1234')).toBe(true)
  home.openReplacingAll()
  void offerTeenModeWhenIdle()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(openPageNames()).toEqual(['/MainTabPage'])
  expect(teenMode.setIsOpenTeenMode(true, '9999')).toBe(false)
  expect(teenMode.setIsOpenTeenMode(false, '1234')).toBe(true)
})
