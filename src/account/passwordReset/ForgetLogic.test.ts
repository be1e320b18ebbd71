import { beforeEach, expect, test } from 'vitest'
import { TestPhone } from '../../user/testing/TestPhone'
import { ForgetLogic } from './ForgetLogic'

let phone: TestPhone
let logic: ForgetLogic

beforeEach(async () => {
  phone = new TestPhone()
  logic = new ForgetLogic()
  logic.type({ email: 'ana@zorvi.test' })
})

test('only a code that was sent opens the second stage; going back keeps the address alone', async () => {
  phone.answers.set('/api/validation/code/send', [200, { success: false, message: 'Later.' }])
  await logic.sendCode()
  expect([logic.stage, phone.notices]).toEqual(['email', ['fail: Later.']])

  phone.answers.set('/api/validation/code/send', [200, { success: true, message: 'Sent.' }])
  await logic.sendCode()
  expect([logic.stage, logic.countdown.label]).toEqual(['code', '60 s'])
  expect(phone.requests.at(-1)?.[1]).toMatchObject({ is_registry: false })

  logic.type({ code: '1', password: 'secret', confirmation: 'secret' })
  logic.backToEmail()
  expect(logic).toMatchObject({ stage: 'email', email: 'ana@zorvi.test', code: '', password: '' })
  expect(logic.countdown.isCounting).toBe(false)
})

test('the new password goes out once both are the same', async () => {
  phone.answers.set('/api/auth/update_password', [400, { detail: 'Wrong code.' }])
  logic.type({ code: '1', password: 'secret', confirmation: 'secreT' })
  expect(logic.canResetPassword).toBe(true)
  expect(await logic.updatePassword()).toBe(false)
  expect([phone.requests, phone.notices]).toEqual([[], ['fail: Two passwords are inconsistent']])

  logic.type({ confirmation: 'secret' })
  expect(await Promise.all([logic.updatePassword(), logic.updatePassword()])).toEqual([false, false])
  expect(phone.notices).toEqual(['fail: Wrong code.'])

  phone.answers.set('/api/auth/update_password', [200, ''])
  expect(await logic.updatePassword()).toBe(true)
  expect(phone.requests).toHaveLength(2)
})
