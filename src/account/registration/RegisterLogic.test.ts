import { beforeEach, expect, test, vi } from 'vitest'
import { currentUserId } from '../../core/currentUserId'
import { TestApp } from '../../user/testing/TestApp'
import { RegisterLogic } from './RegisterLogic'

const sendCodePath = '/api/validation/code/send'
const registerPath = '/api/auth/register'

let app: TestApp
let logic: RegisterLogic

beforeEach(() => {
  app = new TestApp()
  logic = new RegisterLogic()
  logic.input.setEmail('dana@zorvi.test')
  logic.input.setPassword('secret')
  logic.input.setCode(' 123')
})

test('a sent code starts the countdown, and the next has to wait for its end', async () => {
  app.responses.set(sendCodePath, [200, { success: true, message: 'Sent.' }])
  expect(logic.countdown.buttonLabel).toBe('Send')
  await logic.sendCode()
  await logic.sendCode()
  expect(app.requests).toEqual([
    [sendCodePath, { email: 'dana@zorvi.test', is_registry: true, google_recaptcha_token: 'proof' }],
  ])
  expect(logic.countdown.buttonLabel).toBe('60 s')
  vi.advanceTimersByTime(59_000)
  expect(logic.countdown.buttonLabel).toBe('1 s')
  expect(app.takeToasts).toEqual(['success: Sent.'])
  expect(logic.countdown.buttonLabel).toBe('Send')
})

test.each([
  [[200, { success: false, message: 'Not now.' }], 'fail: Not now.'],
  [[409, { detail: 'Known.' }], 'fail: Known.'],
  [undefined, 'fail: Network connection lost'],
] as [[number, object] | undefined, string][])(
  'a code request answered %j starts no countdown',
  async (reply, notice) => {
    if (reply) app.responses.set(sendCodePath, reply)
    await logic.sendCode()
    expect(app.takeToasts).toEqual([notice])
    expect(logic.countdown.isRunning).toBe(false)
  },
)

test('a registration signs in, and only status 201 is one', async () => {
  app.responses.set(registerPath, [200, { access_token: 'a', detail: 'Not quite.' }])
  await logic.register()
  expect([app.isHomeOpen, app.takeToasts]).toEqual([false, ['fail: Not quite.']])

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
  expect(currentUserId()).toBe('7')
})

test.each([
  ['six characters', {}, true],
  ['16 characters', { password: 'x'.repeat(16) }, true],
  ['17 characters', { password: 'x'.repeat(17) }, false],
  ['five characters', { password: 'x'.repeat(5) }, false],
  ['a password of blanks', { password: ' '.repeat(6) }, false],
  ['a code of blanks', { code: ' ' }, false],
  ['a blank after the address', { email: 'dana@zorvi.test ' }, false],
  ['a domain without a dot', { email: 'dana@localhost' }, true],
  ['a domain that ends in a hyphen', { email: 'dana@zorvi-.test' }, false],
  ['no domain', { email: 'dana@' }, false],
])('may register with %s:', (_, { email, password, code }: Record<string, string>, may) => {
  if (email) logic.input.setEmail(email)
  if (password) logic.input.setPassword(password)
  if (code) logic.input.setCode(code)
  expect(logic.input.canRegister).toBe(may)
})
