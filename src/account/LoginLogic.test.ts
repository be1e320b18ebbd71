import { beforeEach, expect, test, vi } from 'vitest'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { GoogleSignInError } from '../platform/googleSignIn/GoogleSignIn'
import { TestApp } from '../user/testing/TestApp'
import { LoginLogic } from './LoginLogic'

const emailLoginPath = '/api/auth/token_by_email'
const googleLoginPath = '/api/auth/google/login'
const gameProfilePath = '/api/group_chat/initialize_user_game_profile'

let app: TestApp
let chooseAccount: () => Promise<string | undefined>
const returnToChoice = vi.fn()
let logic: LoginLogic

beforeEach(() => {
  app = new TestApp()
  chooseAccount = async () => 'google-token'
  locator.delete(LoginLogic)
  logic = locator.put(
    LoginLogic,
    () => new LoginLogic({ chooseAccount: () => chooseAccount(), focusAccountChooser: returnToChoice }),
  )
})

async function signIn(reply?: [number, object | string]) {
  if (reply) app.responses.set(emailLoginPath, reply)
  logic.emailInput.setEmail('ana@zorvi.test')
  logic.emailInput.setPassword(' secret ')
  await logic.login()
}

test('an e-mail sign-in keeps the reply, forgets the last messaging user and opens the home page', async () => {
  app.storage.setAgoraAppKey('old')
  app.storage.setAgoraInfo('old', 'old')
  await signIn([200, { access_token: 'mine', user_id: 42, default_page: 'work', extra: 1 }])

  expect(app.requests).toEqual([
    [emailLoginPath, { email: 'ana@zorvi.test', password: ' secret ', group_share_code: '' }],
    // Asked again when it fails, and then no more
    [gameProfilePath, {}],
    [gameProfilePath, {}],
  ])
  expect(app.isHomeOpen).toBe(true)
  expect(app.api.token).toBe('Bearer mine')
  expect(app.storage.storage.get('loginData')).toContain('"extra":1')
  expect(app.storage.getAgoraInitAppKey()).toBe('')
  expect(app.storage.getAgoraToken()).toBe('')
  expect(app.analyticsEvents).toEqual(['user 42', 'mail_account_login'])
})

test('the first e-mail sign-in on a phone settles its landing tab', async () => {
  app.responses.set(googleLoginPath, [200, { access_token: 'a', default_page: 'chat' }])
  await logic.onGoogleLogin()
  expect(app.storage.getDefaultUi()).toBe('chat')
  await signIn([200, { access_token: 'a', default_page: 'work' }])
  expect(app.storage.getDefaultUi()).toBe('work')

  vi.advanceTimersByTime(1200)
  await signIn([200, { access_token: 'b', default_page: 'fun_filter_new' }])
  expect([app.api.token, app.storage.getDefaultUi()]).toEqual(['Bearer b', 'work'])
})

test.each([
  [[401, { detail: 'Wrong.' }], 'fail: Wrong.'],
  [[400, { message: 'Use this.', detail: 'Not this.' }], 'fail: Use this.'],
  [[422, { detail: [{ msg: 'too short' }] }], 'fail: Network connection lost'],
  [[502, '<html>'], 'fail: Network connection lost'],
  [[200, '<html>'], 'fail: Network connection lost'],
  [undefined, 'fail: Network connection lost'],
] as [[number, object | string] | undefined, string][])(
  'the reply %j lets nobody in and says why',
  async (reply, notice) => {
    await signIn(reply)
    expect(app.takeToasts).toEqual([notice])
    expect([app.isHomeOpen, app.api.token, app.storage.getLoginData()]).toEqual([false, undefined, {}])
  },
)

test('two quick taps send one request', async () => {
  await Promise.all([signIn([401, {}]), signIn()])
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
  ['no token in the reply', [200, {}], false, ['fail: System busy, please try again.']],
  ['a refusal', [400, { detail: 'No.' }], false, ['fail: No.']],
  ['no answer', undefined, false, [timeoutToast]],
] as [string, [number, object] | undefined, boolean, string[]][])(
  'Google sign-in, %s',
  async (_, reply, isHome, notices) => {
    if (reply) app.responses.set(googleLoginPath, reply)
    await logic.onGoogleLogin()
    expect(app.requests[0]).toEqual([googleLoginPath, { token: 'google-token' }])
    expect([app.isHomeOpen, app.takeToasts]).toEqual([isHome, notices])
    expect(app.analyticsEvents).toEqual(isHome ? ['google_account_registration'] : [])
  },
)

test.each([
  ['cancelled', async () => undefined, []],
  [
    'not offered',
    () => Promise.reject(new GoogleSignInError()),
    [expect.stringContaining('use another login method')],
  ],
  ['broken', () => Promise.reject(new Error()), ['fail: Login failed, exception']],
])('a Google account chooser that is %s sends nothing', async (_, choose, notices) => {
  chooseAccount = choose
  await logic.onGoogleLogin()
  expect(app.takeToasts).toEqual(notices)
  expect(app.requests).toEqual([])
})

test('a Google account that is chosen late changes nothing for who has signed in otherwise', async () => {
  let choose = (_: string) => {}
  chooseAccount = () => new Promise((resolve) => (choose = resolve))
  const choosing = logic.onGoogleLogin()
  // Whoever has lost sight of the accounts is led back to them.
  expect(returnToChoice).not.toHaveBeenCalled()
  await logic.onGoogleLogin()
  expect(returnToChoice).toHaveBeenCalledOnce()
  await signIn([200, { access_token: 'mine' }])
  choose('google-token')
  await choosing
  expect(app.api.token).toBe('Bearer mine')
  expect(app.requests.map(([path]) => path)).not.toContain(googleLoginPath)
})

test('whoever goes back from an e-mail sign-in can sign in anew, and the late answer changes nothing', async () => {
  navigator.replaceAll({ name: '/LoginPage', kind: 'page', render: () => null })
  const signingIn = signIn([200, { access_token: 'late' }])
  expect(LoadingUtil.loadStayType).toBe(2)
  logic.showForm('providers')
  expect(LoadingUtil.loadStayType).toBeUndefined()
  logic.showForm('email')
  const again = signIn([200, { access_token: 'mine' }])
  expect(LoadingUtil.loadStayType).toBe(2)
  await Promise.all([signingIn, again])
  expect([app.api.token, app.isHomeOpen]).toEqual(['Bearer mine', true])
})
