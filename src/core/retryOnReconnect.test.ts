/*
 * Drives the retry timing with fake timers and events fired on the shared event bus. The four
 * subscriptions differ only in when they start or stop.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from './EventBus'
import { NetworkStatusEvent } from './events/NetworkStatusEvent'
import { retryOnReconnect } from './retryOnReconnect'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('calls back on reconnect and again 3 s later, also if the subscription began in between', async () => {
  const [before, meanwhile, stopped, later] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  const calls = () => [before, meanwhile, stopped, later].map((callback) => callback.mock.calls.length)
  const unsubscribers = [retryOnReconnect(before)]
  eventBus.fire(new NetworkStatusEvent(['none']))
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await vi.advanceTimersByTimeAsync(500)
  // The reconnect was 500 ms ago, so this subscription's timer gets 3000 - 500 = 2500 ms.
  unsubscribers.push(retryOnReconnect(meanwhile))
  retryOnReconnect(stopped)()
  expect(calls()).toEqual([1, 0, 0, 0])

  await vi.advanceTimersByTimeAsync(3000)
  // Now 3500 ms have passed: the delay is -500, so no timer is set.
  unsubscribers.push(retryOnReconnect(later))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(calls()).toEqual([2, 1, 0, 0])
  for (const unsubscribe of unsubscribers) unsubscribe()
})
