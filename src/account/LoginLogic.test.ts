/*
 * Tests signing in by email and by Google, from the tap to what is shown and stored afterwards.
 * Each test starts with a new `TestApp` and `LoginLogic`, sets responses by path, signs in, and
 * then checks the requests, toasts, token, storage or analytics events that the `TestApp` has
 * collected. The last two tests leave a sign-in pending on purpose, to check that its late result
 * doesn't replace a newer one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { LoadingUtil, LoadStayType } from '../core/feedback/LoadingUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { GoogleSignInUnavailableError } from '../platform/googleSignIn/GoogleSignIn'
import { TestApp } from '../user/testing/TestApp'
import { LoginLogic } from './LoginLogic'

const emailLoginPath = '/api/auth/token_by_email'
const googleLoginPath = '/api/auth/google/login'
const gameProfilePath = '/api/group_chat/initialize_user_game_profile'

let app: TestApp
/**
 * Looked up at each call by the arrow function passed to `LoginLogic`, so a test can replace it
 * after `logic` has been created.
 */
let chooseAccount: () => Promise<string | undefined>
const focusChooser = vi.fn()
let logic: LoginLogic

beforeEach(() => {
  app = new TestApp()
  chooseAccount = async () => 'google-token'
  locator.delete(LoginLogic)
  logic = locator.put(
    LoginLogic,
    () => new LoginLogic({ chooseAccount: () => chooseAccount(), focusAccountChooser: focusChooser }),
  )
})

/**
 * Without `response`, the responses stay as they are. In a new app none is set for this path,
 * which counts as a lost connection.
 */
async function signIn(response?: [number, object | string]) {
  if (response) app.responses.set(emailLoginPath, response)
  logic.emailInput.setEmail('ana@zorvi.test')
  // The spaces must reach the request unchanged, because they can be part of a password.
  logic.emailInput.setPassword(' secret ')
  await logic.login()
}

test('an email sign-in stores the response, clears the old messaging credentials and opens the home page', async () => {
  app.storage.setAgoraAppKey('old')
  app.storage.setAgoraInfo('old', 'old')
  await signIn([200, { access_token: 'mine', user_id: 42, default_page: 'work', extra: 1 }])

  expect(app.requests).toEqual([
    [emailLoginPath, { email: 'ana@zorvi.test', password: ' secret ', group_share_code: '' }],
    // Fails here, and is retried once.
    [gameProfilePath, {}],
    [gameProfilePath, {}],
  ])
  expect(app.isHomeOpen).toBe(true)
  expect(app.api.token).toBe('Bearer mine')
  // The stored data must keep fields beyond those that the sign-in itself needs.
  expect(app.storage.storage.get('loginData')).toContain('"extra":1')
  expect(app.storage.getAgoraInitAppKey()).toBe('')
  expect(app.storage.getAgoraToken()).toBe('')
  expect(app.analyticsEvents).toEqual(['user 42', 'mail_account_login'])
})

test('keeps the landing tab of the first email sign-in on a device', async () => {
  app.responses.set(googleLoginPath, [200, { access_token: 'a', default_page: 'chat' }])
  await logic.onGoogleLogin()
  expect(app.storage.getDefaultUi()).toBe('chat')
  await signIn([200, { access_token: 'a', default_page: 'work' }])
  expect(app.storage.getDefaultUi()).toBe('work')

  // Taps on the sign-in button are throttled to one in 1200 ms.
  vi.advanceTimersByTime(1200)
  await signIn([200, { access_token: 'b', default_page: 'fun_filter_new' }])
  // The token changes from a to b, but the tab stays at 'work'. The Google sign-in didn't count as
  // the first one, or 'chat' would have stayed instead.
  expect([app.api.token, app.storage.getDefaultUi()]).toEqual(['Bearer b', 'work'])
})

// `message` wins over `detail`, and only a `detail` that is plain text is shown. A list or an HTML
// body gives the general toast, even with status 200.
test.each([
  [[401, { detail: 'Wrong.' }], 'fail: Wrong.'],
  [[400, { message: 'Use this.', detail: 'Not this.' }], 'fail: Use this.'],
  [[422, { detail: [{ msg: 'too short' }] }], 'fail: Network connection lost'],
  [[502, '<html>'], 'fail: Network connection lost'],
  [[200, '<html>'], 'fail: Network connection lost'],
  [undefined, 'fail: Network connection lost'],
] as [[number, object | string] | undefined, string][])(
  'the response %j shows $1 and signs nobody in',
  async (response, toast) => {
    await signIn(response)
    expect(app.takeToasts()).toEqual([toast])
    expect([app.isHomeOpen, app.api.token, app.storage.getLoginData()]).toEqual([false, undefined, {}])
  },
)

test('sends only one request for taps within 1200 ms', async () => {
  // Both calls start before either has finished, so the second must be dropped while the first is
  // still running.
  await Promise.all([signIn([401, {}]), signIn()])
  // The tap at 1199 ms is dropped and the one at 1200 ms is sent. This also shows that a dropped
  // tap doesn't start the wait again.
  vi.advanceTimersByTime(1199)
  await signIn()
  expect(app.requests).toHaveLength(1)
  vi.advanceTimersByTime(1)
  await signIn()
  expect(app.requests).toHaveLength(2)
})

const timeoutToast = 'fail: Request timeout or other exceptions'

test.each([
  ['a new account', [200, { access_token: 'a', new_account: true }], true, []],
  ['a response without a token', [200, {}], false, ['fail: System busy, please try again.']],
  ['an error response', [400, { detail: 'No.' }], false, ['fail: No.']],
  ['no response', undefined, false, [timeoutToast]],
] as [string, [number, object] | undefined, boolean, string[]][])(
  'Google sign-in with %s opens the home page: $2',
  async (_, response, isHomeOpen, toasts) => {
    if (response) app.responses.set(googleLoginPath, response)
    await logic.onGoogleLogin()
    // Compares only the first request, because others may follow a successful sign-in, as the game
    // profile does after an email sign-in.
    expect(app.requests[0]).toEqual([googleLoginPath, { token: 'google-token' }])
    expect([app.isHomeOpen, app.takeToasts()]).toEqual([isHomeOpen, toasts])
    expect(app.analyticsEvents).toEqual(isHomeOpen ? ['google_account_registration'] : [])
  },
)

// Closing the chooser gives `undefined` and no toast. The error class decides between advice to
// use another method and the general failure.
test.each([
  ['cancelled', async () => undefined, []],
  [
    'unavailable',
    () => Promise.reject(new GoogleSignInUnavailableError()),
    [expect.stringContaining('use another login method')],
  ],
  ['broken', () => Promise.reject(new Error()), ['fail: Login failed, exception']],
])('a Google account chooser that is %s sends no request', async (_, choose, toasts) => {
  chooseAccount = choose
  await logic.onGoogleLogin()
  expect(app.takeToasts()).toEqual(toasts)
  expect(app.requests).toEqual([])
})

test('a second tap brings the Google account chooser to the front, and its result is ignored after an email sign-in', async () => {
  // Replaced by the promise's `resolve` once the chooser opens, so the test decides when the
  // account is chosen.
  let choose = (_: string) => {}
  chooseAccount = () => new Promise((resolve) => (choose = resolve))
  // Not awaited here, because it can't finish before `choose` is called.
  const googleSignIn = logic.onGoogleLogin()
  // The chooser may be hidden behind the app's window.
  expect(focusChooser).not.toHaveBeenCalled()
  await logic.onGoogleLogin()
  expect(focusChooser).toHaveBeenCalledOnce()
  await signIn([200, { access_token: 'mine' }])
  choose('google-token')
  await googleSignIn
  expect(app.api.token).toBe('Bearer mine')
  // The token alone wouldn't show whether the late account had still been sent to the server.
  expect(app.requests.map(([path]) => path)).not.toContain(googleLoginPath)
})

test('after going back, the user can sign in again, and the first response is ignored', async () => {
  navigator.replaceAll({ name: '/LoginPage', kind: 'page', render: () => null })
  const firstSignIn = signIn([200, { access_token: 'late' }])
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
  // Going back must hide the loading ring although the first request hasn't been awaited yet.
  logic.showForm('providers')
  expect(LoadingUtil.loadStayType).toBeUndefined()
  logic.showForm('email')
  // No time is advanced since the first tap, so the ring below also shows that going back lifts
  // the 1200 ms limit.
  const secondSignIn = signIn([200, { access_token: 'mine' }])
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
  // Waits for both, so that the first sign-in has had its chance to overwrite the token before the
  // check.
  await Promise.all([firstSignIn, secondSignIn])
  expect([app.api.token, app.isHomeOpen]).toEqual(['Bearer mine', true])
})
