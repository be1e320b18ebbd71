// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { offerTeenMode } from './offerTeenMode'

const home = page('/MainTabPage', () => () => null)
const chat = page('/GroupChatMessagePage', () => () => null)
const places = () => navigator.stack.map(({ name }) => name)

test('teen mode is offered on the home page, never over a chat', async () => {
  vi.useFakeTimers()
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  home.openAlone()
  void offerTeenMode()
  await vi.advanceTimersByTimeAsync(500)
  void chat.open()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(places()).toEqual(['/MainTabPage', '/GroupChatMessagePage'])
  navigator.pop()
  await vi.advanceTimersByTimeAsync(2000)
  expect(places()).toEqual(['/MainTabPage', '/TeenModeDialog'])

  // An offer that still waits is not for whoever signs in next.
  locator.find(TeenModeLogic).reset()
  void offerTeenMode()
  session.removeControllers()
  home.openAlone()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(places()).toEqual(['/MainTabPage'])
})
