import { expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { NetworkStatusEvent } from '../core/events/NetworkStatusEvent'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { setPushToken } from '../model/pushCalls'
import { messagingPushToken } from '../platform/notifications/PushMessage'
import { FirebaseApi } from './FirebaseApi'

/** The browser, with the relay of its maker. */
class FakeBrowser {
  permission: PermissionState = 'granted'
  /** What the relay knows this phone by; empty before somebody has asked. */
  private subscriptionId = ''
  private subscriptionCount = 0
  readonly permissions = { query: async () => ({ state: this.permission }) }
  readonly serviceWorker
  private readonly pushManager = {
    getSubscription: async () => this.subscriptionId && this.subscription,
    subscribe: async ({ applicationServerKey }: { applicationServerKey: string }) => {
      if (applicationServerKey !== 'key') throw new TypeError('No key')
      this.subscriptionId ||= `phone ${++this.subscriptionCount}`
      return this.subscription
    },
  }
  private readonly subscription = {
    toJSON: () => this.subscriptionId,
    unsubscribe: async () => {
      this.subscriptionId = ''
    },
  }

  constructor() {
    const registration = { pushManager: this.pushManager }
    this.serviceWorker = { ready: registration, getRegistration: async () => registration }
  }

  denyPermission(): void {
    this.permission = 'denied'
    this.subscriptionId = ''
  }
}

const settle = () => new Promise((resolve) => setTimeout(resolve, 50))

test('the phone is reached where it listens, whatever becomes of the key and of the permission', async () => {
  vi.stubEnv('VITE_PUSH_KEY', '/key')
  const key = vi.fn(async () => new Response('key'))
  vi.stubGlobal('fetch', key)
  const browser = new FakeBrowser()
  vi.stubGlobal('navigator', browser)
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  signInTestUser('1001')
  locator.find(StorageService).setLoginData('{"access_token":"a"}')
  let isReached = true
  const asked = fakeBackend([setPushToken, () => (isReached ? { success: true } : new ErrorResponse())])
  const named = () => asked.splice(0).map(([, phone]) => (phone as { firebase_token: string }).firebase_token)
  const register = async () => {
    await FirebaseApi.initToServerFCMToken()
    return named()
  }

  /** Who asks later has asked for good: nothing more comes with the network after that. */
  const withTheNetwork = async () => {
    for (const _ of [1, 2]) {
      eventBus.fire(new NetworkStatusEvent(['wifi']))
      await settle()
    }
    return named()
  }

  key.mockRejectedValueOnce(new TypeError('Offline'))
  expect(await register()).toEqual([messagingPushToken])
  expect(await withTheNetwork()).toEqual(['"phone 1"'])
  isReached = false
  expect(await register()).toEqual(['"phone 1"'])
  isReached = true
  expect(await withTheNetwork()).toEqual(['"phone 1"'])
  key.mockRejectedValueOnce(new TypeError('Offline'))
  expect(await register()).toEqual(['"phone 1"'])

  // The app may be closed before it comes.
  let arrive = (_: Response) => {}
  key.mockReturnValueOnce(new Promise((resolve) => (arrive = resolve)))
  expect(await register()).toEqual(['"phone 1"'])
  arrive(new Response('key'))
  await settle()

  // Nor does the page of a network that wants a sign-in first say that nothing more comes.
  const page = () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } })
  key.mockResolvedValueOnce(page())
  expect(await register()).toEqual(['"phone 1"'])
  key.mockResolvedValueOnce(page())
  await FirebaseApi.cleanFcmToken('Bearer a')
  expect(named()).toEqual(['"phone 2"'])

  browser.denyPermission()
  expect(await register()).toEqual([])
  browser.permission = 'granted'
  expect(await register()).toEqual(['"phone 3"'])
})
