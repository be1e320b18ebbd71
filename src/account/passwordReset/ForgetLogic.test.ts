import { beforeEach, expect, test } from 'vitest'
import { TestApp } from '../../user/testing/TestApp'
import { ForgetLogic } from './ForgetLogic'

let app: TestApp
let logic: ForgetLogic

beforeEach(async () => {
  app = new TestApp()
  logic = new ForgetLogic()
  logic.updateFields({ email: 'ana@zorvi.test' })
})

test('continues only if a code was sent, and keeps only the email address when going back', async () => {
  app.responses.set('/api/validation/code/send', [200, { success: false, message: 'Later.' }])
  await logic.sendCode()
  expect([logic.stage, app.takeToasts()]).toEqual(['email', ['fail: Later.']])

  app.responses.set('/api/validation/code/send', [200, { success: true, message: 'Sent.' }])
  await logic.sendCode()
  expect([logic.stage, logic.countdown.buttonLabel]).toEqual(['code', '60 s'])
  expect(app.requests.at(-1)?.[1]).toMatchObject({ is_registry: false })

  logic.updateFields({ code: '1', password: 'secret', confirmation: 'secret' })
  logic.backToEmail()
  expect(logic).toMatchObject({ stage: 'email', email: 'ana@zorvi.test', code: '', password: '' })
  expect(logic.countdown.isRunning).toBe(false)
})

test('sends the new password only if both entries match, and only once at a time', async () => {
  app.responses.set('/api/auth/update_password', [400, { detail: 'Wrong code.' }])
  logic.updateFields({ code: '1', password: 'secret', confirmation: 'secreT' })
  expect(logic.canResetPassword).toBe(true)
  expect(await logic.updatePassword()).toBe(false)
  expect([app.requests, app.takeToasts()]).toEqual([[], ['fail: Two passwords are inconsistent']])

  logic.updateFields({ confirmation: 'secret' })
  expect(await Promise.all([logic.updatePassword(), logic.updatePassword()])).toEqual([false, false])
  expect(app.takeToasts()).toEqual(['fail: Wrong code.'])

  app.responses.set('/api/auth/update_password', [200, ''])
  expect(await logic.updatePassword()).toBe(true)
  expect(app.requests).toHaveLength(2)
})
