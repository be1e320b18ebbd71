import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SearchType } from '../../src/model/product/SearchType'
import { plans } from '../membership/plans'
import type { Subscriptions } from '../membership/Subscriptions'
import { Store } from '../Store'
import { Credits } from './Credits'

const { research } = SearchType

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2030-01-30T23:00:00Z') }))
afterEach(() => vi.useRealTimers())

/** Ana has spent her daily and monthly credits, and has reached her daily limit. */
function createSpentAccount() {
  const months = { current: '1', overlapping: '' }
  const subscriptions = {
    activePlan: () => ({
      plan: { ...plans[0]!, monthlyCredits: 20, dailyLimit: 120 },
      month: months.current,
    }),
    isMonthOfRunningPlan: (_: string, month: string) => month === months.overlapping,
  } as unknown as Subscriptions
  const store = new Store()
  // An account from an earlier version, which starts over.
  store.collection('credits').put('ana', { day: '2030-01-30', daily: 1, permanent: 2, movements: [] })
  const credits = new Credits(store, subscriptions)
  for (const conversationId of ['a', 'b', 'c']) {
    expect(
      credits.payForTask('ana', { mode: research, title: 'Night trains', conversationId }),
    ).toBeUndefined()
  }
  expect(credits.balance('ana')).toEqual({ daily: 0, monthly: 0, permanent: 200 })
  expect(credits.findShortage('ana', research)).toEqual({ limit: 'daily', cost: 40 })
  const balance = () => {
    const { daily, monthly, permanent } = credits.balance('ana')
    const sum = credits.refreshAccount('ana').movements.reduce((sum, movement) => sum + movement.credits, 0)
    expect(sum).toBe(daily + monthly + permanent)
    return [daily, monthly, permanent]
  }
  return { credits, months, balance }
}

test.each([
  ['immediately', 0, '1', [20, 20, 200]],
  ['the next day, when the daily credits have expired', 2, '1', [100, 20, 200]],
  ['in the plan’s next month, which has new credits', 2, '2', [100, 20, 200]],
])('refunds a failed task to the pools that paid for it: %s → $3', (_, hours, month, expected) => {
  const { credits, months, balance } = createSpentAccount()
  vi.setSystemTime(Date.now() + hours * 3_600_000)
  months.current = month
  credits.refund('ana', 'c')
  credits.refund('ana', 'c')
  expect(balance()).toEqual(expected)
  expect(credits.findShortage('ana', research)).toBeUndefined()
})

test('credits refunded to a plan that is ending expire with it, even if there is a new plan', () => {
  const { credits, months, balance } = createSpentAccount()
  Object.assign(months, { current: '2', overlapping: '1' })
  expect(balance()).toEqual([0, 20, 200])
  credits.refund('ana', 'c')
  expect(balance()).toEqual([20, 40, 200])
  months.overlapping = ''
  expect(balance()).toEqual([20, 20, 200])
})
