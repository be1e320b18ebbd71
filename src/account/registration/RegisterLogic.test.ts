/*
 * Runs `RegisterLogic` against a `TestApp` that answers requests with prepared responses and
 * records requests, toasts and analytics events. Each test starts with a new app and a filled-in
 * form that is ready to register, then changes only what it is about. The cases cover sending the
 * code, registering, and the limits of valid input.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { currentUserId } from '../../core/currentUserId'
import { TestApp } from '../../user/testing/TestApp'
import { RegisterLogic } from './RegisterLogic'

const sendCodePath = '/api/validation/code/send'
const registerPath = '/api/auth/register'

let app: TestApp
let logic: RegisterLogic

// The app has to come first, because `RegisterLogic` looks up its services in the locator while it
// is being constructed.
beforeEach(() => {
  app = new TestApp()
  logic = new RegisterLogic()
  logic.input.setEmail('dana@zorvi.test')
  logic.input.setPassword('secret')
  // The leading space is deliberate input: the registration test expects it to arrive unchanged in
  // the request.
  logic.input.setCode(' 123')
})

test('sending a code starts a countdown of 60 seconds, and another code can only be sent after that', async () => {
  app.responses.set(sendCodePath, [200, { success: true, message: 'Sent.' }])
  expect(logic.countdown.buttonLabel).toBe('Send')
  await logic.sendCode()
  // The countdown is already running, so this second call returns early and the list below holds a
  // single request.
  await logic.sendCode()
  expect(app.requests).toEqual([
    [sendCodePath, { email: 'dana@zorvi.test', is_registry: true, google_recaptcha_token: 'proof' }],
  ])
  expect(logic.countdown.buttonLabel).toBe('60 s')
  // 60 - 59 leaves one second on the label.
  vi.advanceTimersByTime(59_000)
  expect(logic.countdown.buttonLabel).toBe('1 s')
  expect(app.takeToasts()).toEqual(['success: Sent.'])
  // Relies on `takeToasts` letting the last second pass, as no other call here moves the clock
  // after the label '1 s'.
  expect(logic.countdown.buttonLabel).toBe('Send')
})

// Covers a refusal inside a response with status 200, an error status, and no prepared response at
// all, which has to read as a lost connection.
test.each([
  [[200, { success: false, message: 'Not now.' }], 'fail: Not now.'],
  [[409, { detail: 'Known.' }], 'fail: Known.'],
  [undefined, 'fail: Network connection lost'],
] as [[number, object] | undefined, string][])(
  'the response %j to a code request shows $1 and starts no countdown',
  async (response, toast) => {
    if (response) app.responses.set(sendCodePath, response)
    await logic.sendCode()
    expect(app.takeToasts()).toEqual([toast])
    // After a failure the user must be able to ask for a code again without waiting.
    expect(logic.countdown.isRunning).toBe(false)
  },
)

test('signs in after status 201, and shows an error after status 200', async () => {
  // The body carries a token on purpose: the status alone must keep the user signed out.
  app.responses.set(registerPath, [200, { access_token: 'a', detail: 'Not quite.' }])
  await logic.register()
  expect([app.isHomeOpen, app.takeToasts()]).toEqual([false, ['fail: Not quite.']])

  // The response below has no `default_page`, so this stored value has to survive the
  // registration.
  app.storage.setDefaultUi('work')
  app.responses.set(registerPath, [201, { access_token: 'a', id: 7 }])
  await logic.register()
  expect(app.requests.at(-1)?.[1]).toEqual({
    username: '',
    password: 'secret',
    email: 'dana@zorvi.test',
    verification_code: ' 123',
    group_share_code: '',
  })
  expect([app.isHomeOpen, app.api.token, app.storage.getDefaultUi()]).toEqual([true, 'Bearer a', 'work'])
  expect(app.analyticsEvents).toContain('user 7')
  // The numeric id 7 from the response is read back as a string.
  expect(currentUserId()).toBe('7')
})

// Each row overrides some of the fields set in `beforeEach`. The empty override of the first row
// therefore tests 'secret', which has 6 characters. Together the rows fix the password length at 6
// to 16 characters.
test.each([
  ['a password of 6 characters', {}, true],
  ['a password of 16 characters', { password: 'x'.repeat(16) }, true],
  ['a password of 17 characters', { password: 'x'.repeat(17) }, false],
  ['a password of 5 characters', { password: 'x'.repeat(5) }, false],
  ['a password of spaces', { password: ' '.repeat(6) }, false],
  ['a code of spaces', { code: ' ' }, false],
  ['a space after the email address', { email: 'dana@zorvi.test ' }, false],
  ['an email domain without a dot', { email: 'dana@localhost' }, true],
  ['an email domain that ends with a hyphen', { email: 'dana@zorvi-.test' }, false],
  ['an email address without a domain', { email: 'dana@' }, false],
])('can register with %s: $2', (_, { email, password, code }: Record<string, string>, canRegister) => {
  // Fields that a row leaves out keep their value. A code of one space is still a truthy string,
  // so it is applied.
  if (email) logic.input.setEmail(email)
  if (password) logic.input.setPassword(password)
  if (code) logic.input.setCode(code)
  expect(logic.input.canRegister).toBe(canRegister)
})
