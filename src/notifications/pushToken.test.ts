/*
 * Checks which push token reaches the back end when the key, the back end or the permission fails.
 * A fake browser numbers its subscriptions, a stubbed `fetch` serves the key, and a fake back end
 * records requests. The steps share this state and build on one another, so their order matters.
 */
import { expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { NetworkStatusEvent } from '../core/events/NetworkStatusEvent'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { setPushToken } from '../model/pushEndpoints'
import { fallbackPushToken } from '../platform/notifications/PushMessage'
import { FirebaseApi } from './FirebaseApi'

/** A browser with its push service. */
class FakeBrowser {
  permission: PermissionState = 'granted'
  /** Empty while this phone isn't subscribed. */
  private subscriptionId = ''
  /**
   * Never reset, so a higher number in a token proves that a new subscription was made.
   */
  private subscriptionCount = 0
  readonly permissions = { query: async () => ({ state: this.permission }) }
  readonly serviceWorker
  private readonly pushManager = {
    getSubscription: async () => this.subscriptionId && this.subscription,
    subscribe: async ({ applicationServerKey }: { applicationServerKey: string }) => {
      if (applicationServerKey !== 'key') throw new TypeError('No key')
      // An existing subscription is kept, as in `PushManager`; only an empty id takes the next
      // number.
      this.subscriptionId ||= `phone ${++this.subscriptionCount}`
      return this.subscription
    },
  }
  private readonly subscription = {
    // Serializing the subscription gives a JSON string, which is why the expected tokens contain
    // quotes.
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

const waitForRequests = () => new Promise((resolve) => setTimeout(resolve, 50))

test('registers the current subscription, even after network errors and a change of permission', async () => {
  vi.stubEnv('VITE_PUSH_KEY', '/key')
  // Makes a new `Response` for each call, because a body can be read only once.
  const fetchKey = vi.fn(async () => new Response('key'))
  vi.stubGlobal('fetch', fetchKey)
  const browser = new FakeBrowser()
  vi.stubGlobal('navigator', browser)
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  signInTestUser('1001')
  locator.find(StorageService).setLoginData('{"access_token":"a"}')
  let isBackendReachable = true
  const requests = fakeBackend([
    setPushToken,
    () => (isBackendReachable ? { success: true } : new ErrorResponse()),
  ])
  // Empties the list, so each check sees just the requests since the one before. A late duplicate
  // would show up in the next check.
  const takeRegisteredTokens = () =>
    requests.splice(0).map(([, phone]) => (phone as { firebase_token: string }).firebase_token)
  const register = async () => {
    await FirebaseApi.initToServerFCMToken()
    return takeRegisteredTokens()
  }

  /** Goes online twice, because a retry that worked must not run again. */
  const reconnect = async () => {
    for (const _ of [1, 2]) {
      eventBus.fire(new NetworkStatusEvent(['wifi']))
      await waitForRequests()
    }
    return takeRegisteredTokens()
  }

  // There is no subscription yet and no key to make one, so the fallback is registered until the
  // network returns.
  fetchKey.mockRejectedValueOnce(new TypeError('Offline'))
  expect(await register()).toEqual([fallbackPushToken])
  expect(await reconnect()).toEqual(['"phone 1"'])
  isBackendReachable = false
  // The fake back end records the request even though it fails, so the token appears here and
  // again after the retry.
  expect(await register()).toEqual(['"phone 1"'])
  isBackendReachable = true
  expect(await reconnect()).toEqual(['"phone 1"'])
  fetchKey.mockRejectedValueOnce(new TypeError('Offline'))
  expect(await register()).toEqual(['"phone 1"'])

  // The key takes too long. The current subscription is registered meanwhile, because the app may be closed.
  let respondWithKey = (_: Response) => {}
  fetchKey.mockReturnValueOnce(new Promise((resolve) => (respondWithKey = resolve)))
  expect(await register()).toEqual(['"phone 1"'])
  respondWithKey(new Response('key'))
  await waitForRequests()

  // The sign-in page of a captive portal doesn't mean that there is no push service, either.
  const captivePortalPage = () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } })
  fetchKey.mockResolvedValueOnce(captivePortalPage())
  expect(await register()).toEqual(['"phone 1"'])
  fetchKey.mockResolvedValueOnce(captivePortalPage())
  await FirebaseApi.cleanFcmToken('Bearer a')
  // `phone 2` takes an unsubscribe followed by a new subscription.
  expect(takeRegisteredTokens()).toEqual(['"phone 2"'])

  browser.denyPermission()
  // Without permission nothing is sent, not even the fallback.
  expect(await register()).toEqual([])
  browser.permission = 'granted'
  expect(await register()).toEqual(['"phone 3"'])
})
