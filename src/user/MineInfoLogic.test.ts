/*
 * Tests the profile and plan logic through a `TestApp`, whose `responses` map a path to a status
 * and a body. A path without an entry gets no response, which is how the tests play a lost
 * connection. Each test starts with a new app and no `MineInfoLogic` in the locator, and puts its
 * own after that, because the logic looks up the storage when it is constructed. Many expectations
 * check the storage as well as the shown values, since both have to agree.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { PlanInfoModel } from '../model/plan/PlanInfoModel'
import { MineInfoLogic } from './MineInfoLogic'
import { storedPlanAndCredits } from './plan/storedPlanAndCredits'
import { TestApp } from './testing/TestApp'

const mePath = '/api/auth/me'
let app: TestApp

beforeEach(() => {
  app = new TestApp()
  locator.delete(MineInfoLogic)
})

test('shows the stored profile until a valid one arrives', async () => {
  app.storage.setUserInfoData('{"id":"1","username":"Ana"}')
  // The number in `is_active` makes this profile invalid, so the stored one must stay.
  app.responses.set(mePath, [200, { id: '1', username: 'Bad', is_active: 1 }])
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  await logic.getUserInfo()
  expect(logic.userInfoModel.username).toBe('Ana')

  app.responses.set(mePath, [200, { id: '1', username: 'Anna', extra: true }])
  await logic.getUserInfo()
  expect(logic.userInfoModel.username).toBe('Anna')
  // The text of the response is stored as it came, so fields that the model doesn't know survive.
  expect(app.storage.storage.get('userInfoData')).toContain('extra')
  expect(app.analyticsEvents).toEqual(['user 1', 'upload_user_id'])
})

test('loads the profile again if a change of name got no response', async () => {
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  app.responses.set(mePath, [200, { id: '1', username: 'Anna' }])
  // The path for the new name has no entry, so the change fails without a response. As it may have
  // worked all the same, the logic loads the profile again.
  expect(await logic.changeUsername('Anna')).toBe(false)
  await vi.waitFor(() => expect(logic.userInfoModel.username).toBe('Anna'))
  expect(app.takeToasts()).toEqual(['fail: Network connection lost'])
})

test('ignores a profile that was requested before a change', async () => {
  app.responses.set(mePath, [200, { id: '1', username: 'Ana' }])
  app.responses.set('/api/auth/update_user_name', [200, ''])
  const { request } = app.api
  app.api.request = async (method, path, ...rest) => {
    const response = await request(method, path, ...rest)
    // The response is fetched first and then held back for a second, so "Ana" arrives after the
    // name has changed.
    if (path === mePath) await new Promise((resolve) => setTimeout(resolve, 1000))
    return response
  }
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  expect(await logic.changeUsername('Anna')).toBe(true)
  app.responses.set(mePath, [200, { id: '1', username: 'Anna' }])
  // The held response arrives now. `changeCount` went from 0 to 1 since its request, so it is
  // dropped and the profile requested again. That response takes the second after this one.
  await vi.advanceTimersByTimeAsync(1000)
  expect(logic.userInfoModel.username).toBe('Anna')
  await vi.advanceTimersByTimeAsync(1000)
  expect(app.storage.getUserInfoData().username).toBe('Anna')
})

test.each([
  ['deletes the account', 200, { id: '1', success: true }, true],
  ['finds the account gone', 401, {}, true],
  ['fails', 500, {}, false],
  ['fails with the status 200', 200, { success: false }, false],
])(
  'retries an account deletion that got no response, and the second request %s',
  async (_, status, body, isGone) => {
    app.storage.setUserInfoData('{"id":"1","username":"Ana"}')
    app.api.setToken('anas')
    const erased: string[] = []
    // Records the user id in place of erasing the data and reloading.
    sessionLifecycle.deleteLocalUserDataAndReload = async (userId) => void erased.push(userId)
    const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
    const deleting = logic.getUserDelete()
    // The first request gets no response, and the second follows after 2,000 ms. At 1,000 ms there
    // is still time to set its response, and the next 2,000 ms go past the retry.
    await vi.advanceTimersByTimeAsync(1000)
    app.responses.set(mePath, [status, body])
    await vi.advanceTimersByTimeAsync(2000)
    await deleting
    // A 401 counts as success here because the lost request left `isAccountDeletionPending` set.
    // After a failure, the user keeps the data and the token.
    expect([erased, app.api.token]).toEqual(isGone ? [['1'], undefined] : [[], 'Bearer anas'])
  },
)

test("ignores a response that arrives after sign-out, so that the next user doesn't see it", async () => {
  app.responses.set(mePath, [200, { id: '1', username: 'Ana' }])
  app.responses.set('/api/membership/remaining', [200, { remaining: { add_credits: 5 } }])
  app.api.setToken('anas')
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  const loading = [logic.getUserInfo(), logic.getUserSubscribeInfo()]
  // Nothing is awaited since the two requests began, so the token is gone before either response
  // can be handled.
  app.api.clearToken()
  await Promise.all(loading)
  expect([app.storage.getUserInfoData(), storedPlanAndCredits.getUserRemaining().totalCredits]).toEqual([
    {},
    '0',
  ])
})

test('shows the stored plan while loading, and reports an unknown plan as an error', async () => {
  const logic = locator.put(MineInfoLogic, () => new MineInfoLogic())
  await logic.getUserSubscribeInfo()
  expect([logic.planInfo, logic.hasPlanLoadFailed]).toEqual([undefined, true])

  const plan = new PlanInfoModel({ userPlanName: 'Plus', userPlanRemaining: { add_credits: 5 } })
  storedPlanAndCredits.saveUserRemaining(JSON.stringify(plan))
  const loading = logic.getUserSubscribeInfo()
  // The stored plan is shown before the first `await` in `getUserSubscribeInfo`, so it is there
  // without waiting.
  expect(logic.planInfo).toMatchObject({ userPlanName: 'Plus', totalCredits: '5' })
  await loading
  // This request fails too, but a failure keeps the plan that is already shown.
  expect(logic.planInfo?.userPlanName).toBe('Plus')
})
