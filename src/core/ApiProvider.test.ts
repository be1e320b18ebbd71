/*
 * Checks how the HTTP client reacts to responses, above all when a 401 ends the session and when
 * an idempotency key is reused. `beforeEach` replaces `fetch` with a queue of open requests, which
 * `respond` settles one by one, so a test can change the session between a request and its
 * response. The hooks of `sessionLifecycle` append to `events`, whose order reveals the steps of a
 * sign-out.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { ApiProvider } from './ApiProvider'
import { locator } from './ServiceLocator'
import { sessionLifecycle } from './SessionLifecycle'
import { StorageService } from './StorageService'
import { signOut } from './signOut'

class Profile {}
sessionLifecycle.removeOnSignOut(Profile)

let api: ApiProvider
let events: string[]
/** Responds to the oldest pending request. */
let respond: (status: number, text?: string) => void

beforeEach(() => {
  // `ApiProvider` sends X-Request-Id only if this origin equals the back end's, and the
  // idempotency test reads that header.
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  const pendingRequests: ((response: Response) => void)[] = []
  vi.stubGlobal('fetch', () => new Promise((resolve) => pendingRequests.push(resolve)))
  // `request` calls `fetch` before its first `await`, so a test can respond right after starting a
  // request. Throws if none is pending.
  respond = (status, text = '{}') => pendingRequests.shift()!(new Response(text, { status }))

  locator.delete(StorageService)
  locator.delete(ApiProvider)
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  locator.put(Profile, () => new Profile())
  api = locator.put(ApiProvider, () => new ApiProvider())
  events = []
  sessionLifecycle.openSignInPage = () => events.push('sign-in page')
  sessionLifecycle.unregisterPushToken = (authorization) =>
    events.push(`unregistered push token of ${authorization}`)
})

// Outside `beforeEach`, as another listener per test would add duplicate entries. It reads
// `events` when called, so it fills the current test's array.
sessionLifecycle.onSignOut(() => void events.push('messaging ended'))

test('signs out and clears the session only once if two requests get a 401', async () => {
  // Has to match the token below. A different stored login would count as a sign-in in another
  // tab, and the 401 would be ignored.
  locator.find(StorageService).setLoginData('{"access_token":"old"}')
  api.setToken('old')
  const requests = [api.request('GET', '/api/a'), api.request('POST', '/api/b')]
  respond(401)
  respond(401, '{"detail":"expired"}')

  expect((await Promise.all(requests)).map((response) => response.status)).toEqual([401, 401])
  // The first 401 sets `isLoggingOut` and clears the token, so the second one returns early. The
  // push token is unregistered while the old token is still known.
  expect(events).toEqual(['sign-in page', 'unregistered push token of Bearer old', 'messaging ended'])
  expect(api.token).toBeUndefined()
  expect(locator.find(StorageService).getLoginData()).toEqual({})
  expect(locator.isRegistered(Profile)).toBe(false)
})

test.each([
  ['minutes', 5 * 60_000, 'erased the data of 7'],
  ['weeks', 20 * 86_400_000, 'messaging ended'],
])('a 401 %s after an unconfirmed account deletion → $2', async (_, delay, outcome) => {
  const storage = locator.find(StorageService)
  storage.setUserInfoData('{"id":"7"}')
  storage.isAccountDeletionPending = true
  sessionLifecycle.deleteLocalUserDataAndReload = async (userId) =>
    void events.push(`erased the data of ${userId}`)
  api.setToken('old')
  // Without fake timers, this mocks only the date, so real timers keep running. After 5 minutes
  // the deletion still counts as pending, after 20 days no longer.
  vi.setSystemTime(Date.now() + delay)
  onTestFinished(() => void vi.useRealTimers())
  const request = api.request('GET', '/api/a')
  respond(401)
  await request
  await sessionLifecycle.signOutCleanup
  expect(events.at(-1)).toBe(outcome)
})

test.each([
  ['a wrong password', () => api.request('POST', '/api/auth/token_by_email'), () => {}],
  ['a late response to the previous user', () => api.request('GET', '/api/a'), () => api.setToken('new')],
  ['a response during a sign-out', () => api.request('GET', '/api/a'), () => api.setIsLoggingOut()],
  [
    'a session that ended when the user signed in again in another tab',
    () => api.request('GET', '/api/a'),
    () => locator.find(StorageService).setLoginData('{"access_token":"new"}'),
  ],
])("%s doesn't sign the user out", async (_, sendRequest, meanwhile) => {
  api.setToken('old')
  const request = sendRequest()
  // `request` has already captured the token `old`, which `handleUnauthorized` compares with the
  // current one.
  meanwhile()
  respond(401)
  await request
  expect(events).toEqual([])
  expect(api.token).toBeDefined()
})

test('signOut() cleans up like a 401 does, then opens the sign-in page', async () => {
  api.setToken('old')
  await signOut()
  expect(events).toEqual(['unregistered push token of Bearer old', 'messaging ended', 'sign-in page'])
})

test('reuses the idempotency key of the same request by the same user, until it gets a response', async () => {
  const [offline, captivePortal, gatewayTimeout, ok] = [
    Promise.reject(new TypeError('offline')),
    '<html>',
    504,
    200,
  ]
  const requests: [string, unknown, typeof offline | string | number][] = [
    ['a', { code: 1 }, offline],
    ['a', { code: 2 }, ok],
    ['a', { code: 1 }, captivePortal],
    ['a', { code: 1 }, gatewayTimeout],
    ['b', { code: 1 }, ok],
    ['a', { code: 1 }, ok],
    ['a', { code: 1 }, ok],
  ]
  const keys: string[] = []
  for (const [token, body, outcome] of requests) {
    vi.stubGlobal('fetch', async (_: URL, { headers }: { headers: Record<string, string> }) => {
      keys.push(headers['X-Request-Id']!)
      if (typeof outcome === 'string') return new Response(outcome)
      return typeof outcome === 'number' ? new Response('{}', { status: outcome }) : outcome
    })
    api.setToken(token)
    await api.request('POST', '/api/a', body as object)
  }
  // Replaces each key by the index of its first use. Counted from 0, rows 2, 3 and 5 repeat the
  // key of row 0, which had no usable response yet. Row 1 differs in the body and row 4 in the
  // token. Row 6 gets a new key because row 5 succeeded.
  expect(keys.map((key) => keys.indexOf(key))).toEqual([0, 1, 0, 0, 4, 0, 6])
})

test("resolves to a response even if the body isn't a JSON object or the request fails", async () => {
  const bodies = ['{"a":1}', '[1]', 'no json', '']
  const responses = []
  for (const text of bodies) {
    const request = api.request('GET', '/api/a')
    respond(500, text)
    responses.push(await request)
  }
  expect(responses.map(({ body, text }) => [body, text])).toEqual([
    [{ a: 1 }, '{"a":1}'],
    [undefined, '[1]'],
    [undefined, 'no json'],
    [undefined, ''],
  ])

  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  const response = await api.request('GET', '/api/a')
  expect([response.status, response.statusText]).toEqual([undefined, 'TypeError: offline'])
})

// The third text starts with a quotation mark, so it's a JSON string that merely contains the tag,
// and stays a response.
test.each([
  [200, '\uFEFF\n <!DOCTYPE html><title>Sign in</title>', undefined],
  [201, '<HTML lang="en">', undefined],
  [200, '"<html>"', 200],
  [404, '<html>', 404],
  [401, '<!doctype html>', 401],
])(
  'treats an HTML page as no response, unless it comes with an error status: %d %j → $2',
  async (status, text, expected) => {
    const request = api.request('PUT', '/api/a')
    respond(status, text)
    expect((await request).status).toBe(expected)
  },
)
