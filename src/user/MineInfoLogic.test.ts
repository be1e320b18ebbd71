import { beforeEach, expect, test } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { MineInfoLogic } from './MineInfoLogic'
import { storedPlan } from './plan/storedPlan'
import { TestPhone } from './TestPhone'

const me = '/api/auth/me'
let phone: TestPhone

beforeEach(() => {
  phone = new TestPhone()
  locator.delete(MineInfoLogic)
})

test('the stored record shows until a sound one arrives', async () => {
  phone.storage.setUserInfoData('{"id":"1","username":"Ana"}')
  phone.answers.set(me, [200, { id: '1', username: 'Bad', is_active: 1 }])
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  await logic.getUserInfo()
  expect(logic.userInfoModel.username).toBe('Ana')

  phone.answers.set(me, [200, { id: '1', username: 'Anna', extra: true }])
  await logic.getUserInfo()
  expect(logic.userInfoModel.username).toBe('Anna')
  expect(phone.storage.storage.get('userInfoData')).toContain('extra')
  expect(phone.events).toEqual(['user 1', 'upload_user_id'])
})

test("an answer that comes after the sign-out is not the next user's", async () => {
  phone.answers.set(me, [200, { id: '1', username: 'Ana' }])
  phone.answers.set('/api/membership/remaining', [200, { remaining: { add_credits: 5 } }])
  phone.api.setToken('anas')
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  const loading = [logic.getUserInfo(), logic.getUserSubscribeInfo()]
  phone.api.clearToken()
  await Promise.all(loading)
  expect([phone.storage.getUserInfoData(), storedPlan.getUserRemaining().totalCredits]).toEqual([{}, '0'])
})
