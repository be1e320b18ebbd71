/*
 * Checks on a fake clock when `onReconnect` repeats a callback: 3000 ms after the network came
 * back, also for those that subscribe within that time.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from './EventBus'
import { NetworkStatusEvent } from './events/NetworkStatusEvent'
import { onReconnect } from './onReconnect'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('what fails just when the network is back is tried once more', async () => {
  const [before, meanwhile, stopped, later] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  const calls = () => [before, meanwhile, stopped, later].map((callback) => callback.mock.calls.length)
  const ends = [onReconnect(before)]
  eventBus.fire(new NetworkStatusEvent(['none']))
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await vi.advanceTimersByTimeAsync(500)
  ends.push(onReconnect(meanwhile))
  // Stopping must also clear the timer that subscribing has just started.
  onReconnect(stopped)()
  expect(calls()).toEqual([1, 0, 0, 0])

  await vi.advanceTimersByTimeAsync(3000)
  // At 3500 ms the wait would be 0 + 3000 - 3500 = -500, so no timer starts.
  ends.push(onReconnect(later))
  await vi.advanceTimersByTimeAsync(60_000)
  expect(calls()).toEqual([2, 1, 0, 0])
  for (const end of ends) end()
})
