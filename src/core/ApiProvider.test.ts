import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { ApiProvider } from './ApiProvider'
import { locator } from './ServiceLocator'
import { session } from './Session'
import { StorageService } from './StorageService'
import { signOut } from './signOut'

class Profile {}
session.removeOnSignOut(Profile)

let api: ApiProvider
let events: string[]
/** Answers the oldest open request. */
let answer: (status: number, text?: string) => void

beforeEach(() => {
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  const open: ((response: Response) => void)[] = []
  vi.stubGlobal('fetch', () => new Promise((resolve) => open.push(resolve)))
  answer = (status, text = '{}') => open.shift()!(new Response(text, { status }))

  locator.delete(StorageService)
  locator.delete(ApiProvider)
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
  locator.put(Profile, () => new Profile())
  api = locator.put(ApiProvider, () => new ApiProvider())
  events = []
  session.openSignInPage = () => events.push('sign-in page')
  session.unregisterPushToken = (authorization) => events.push(`no push for ${authorization}`)
})

session.onSignOut(() => void events.push('messaging ended'))

test('two requests of an ended session sign out once, and everything of it ends', async () => {
  locator.find(StorageService).setLoginData('{"access_token":"old"}')
  api.setToken('old')
  const requests = [api.request('GET', '/api/a'), api.request('POST', '/api/b')]
  answer(401)
  answer(401, '{"detail":"expired"}')

  expect((await Promise.all(requests)).map((reply) => reply.status)).toEqual([401, 401])
  expect(events).toEqual(['sign-in page', 'no push for Bearer old', 'messaging ended'])
  expect(api.token).toBeUndefined()
  expect(locator.find(StorageService).getLoginData()).toEqual({})
  expect(locator.isRegistered(Profile)).toBe(false)
})

test.each([
  ['minutes', 5 * 60_000, 'nothing left of 7'],
  ['weeks', 20 * 86_400_000, 'messaging ended'],
])('a session that ends %s after its account was to be deleted', async (_, later, outcome) => {
  const storage = locator.find(StorageService)
  storage.setUserInfoData('{"id":"7"}')
  storage.isAccountDeletionPending = true
  session.eraseLocalData = async (userId) => void events.push(`nothing left of ${userId}`)
  api.setToken('old')
  vi.setSystemTime(Date.now() + later)
  onTestFinished(() => void vi.useRealTimers())
  const request = api.request('GET', '/api/a')
  answer(401)
  await request
  await session.signOutCleanup
  expect(events.at(-1)).toBe(outcome)
})

test.each([
  ['a wrong password', () => api.request('POST', '/api/auth/token_by_email'), () => {}],
  ['the late answer to an earlier user', () => api.request('GET', '/api/a'), () => api.setToken('new')],
  ['an answer during a sign-out', () => api.request('GET', '/api/a'), () => api.setIsLoggingOut()],
])('%s signs nobody out', async (_, ask, meanwhile) => {
  api.setToken('old')
  const request = ask()
  meanwhile()
  answer(401)
  await request
  expect(events).toEqual([])
  expect(api.token).toBeDefined()
})

test('a sign-out by hand ends the same things, then shows the sign-in page', async () => {
  api.setToken('old')
  await signOut()
  expect(events).toEqual(['no push for Bearer old', 'messaging ended', 'sign-in page'])
})

test('a request keeps its name until it is answered, and no other has it', async () => {
  const [lost, signIn, gaveUp, done] = [Promise.reject(new TypeError('offline')), '<html>', 504, 200]
  const asked: [string, unknown, typeof lost | string | number][] = [
    ['a', { code: 1 }, lost],
    ['a', { code: 2 }, done],
    ['a', { code: 1 }, signIn],
    ['a', { code: 1 }, gaveUp],
    ['b', { code: 1 }, done],
    ['a', { code: 1 }, done],
    ['a', { code: 1 }, done],
  ]
  const names: string[] = []
  for (const [token, body, outcome] of asked) {
    vi.stubGlobal('fetch', async (_: URL, { headers }: { headers: Record<string, string> }) => {
      names.push(headers['X-Request-Id']!)
      if (typeof outcome === 'string') return new Response(outcome)
      return typeof outcome === 'number' ? new Response('{}', { status: outcome }) : outcome
    })
    api.setToken(token)
    await api.request('POST', '/api/a', body as object)
  }
  expect(names.map((name) => names.indexOf(name))).toEqual([0, 1, 0, 0, 4, 0, 6])
})

test('every answer is a reply, whatever has gone wrong', async () => {
  const bodies = ['{"a":1}', '[1]', 'no json', '']
  const replies = []
  for (const text of bodies) {
    const request = api.request('GET', '/api/a')
    answer(500, text)
    replies.push(await request)
  }
  expect(replies.map(({ body, text }) => [body, text])).toEqual([
    [{ a: 1 }, '{"a":1}'],
    [undefined, '[1]'],
    [undefined, 'no json'],
    [undefined, ''],
  ])

  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('offline')))
  const reply = await api.request('GET', '/api/a')
  expect([reply.status, reply.statusText]).toEqual([undefined, 'TypeError: offline'])
})

test.each([
  [200, '\uFEFF\n <!DOCTYPE html><title>Sign in</title>', undefined],
  [201, '<HTML lang="en">', undefined],
  [200, '"<html>"', 200],
  [404, '<html>', 404],
  [401, '<!doctype html>', 401],
])('a web page is no success, and may be a refusal: %d %j', async (status, text, expected) => {
  const request = api.request('PUT', '/api/a')
  answer(status, text)
  expect((await request).status).toBe(expected)
})
