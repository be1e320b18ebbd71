import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { plans } from '../membership/plans'
import type { Subscriptions } from '../membership/Subscriptions'
import { Store } from '../Store'
import { Credits } from './Credits'

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2030-01-30T23:00:00Z') }))
afterEach(() => vi.useRealTimers())

test.each([
  ['at once', 0, '1', [20, 20, 200, 80]],
  ['on the next day, when the daily ones have run out', 2, '1', [100, 20, 200, 0]],
  ['in the next month of the plan, which brought new ones', 2, '2', [100, 20, 200, 0]],
])('credits of a task that came to nothing go where they came from: %s', (_, hours, month, expected) => {
  const plan = { ...plans[0]!, credits: 20 }
  let current = '1'
  const subscriptions = {
    allowance: () => ({ plan, month: current }),
    goesOnBeside: () => false,
  } as unknown as Subscriptions
  const credits = new Credits(new Store(), subscriptions)
  for (const conversationId of ['a', 'b', 'c']) {
    expect(credits.spend('ana', { mode: 6, title: 'Night trains', conversationId })).toBeUndefined()
  }
  expect(credits.open('ana')).toMatchObject({ daily: 0, monthly: 0, permanent: 200, spentToday: 120 })

  vi.setSystemTime(Date.now() + hours * 3_600_000)
  current = month
  credits.giveBack('ana', 'c')
  credits.giveBack('ana', 'c')
  const { daily, monthly, permanent, spentToday, movements } = credits.open('ana')
  expect([daily, monthly, permanent, spentToday]).toEqual(expected)
  const sum = movements.reduce((sum, movement) => sum + movement.credits, 0)
  expect(sum).toBe(daily + monthly! + permanent)
})
