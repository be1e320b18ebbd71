/*
 * Runs the toast queue on a fake clock and checks which callbacks fire, in what order. Each test
 * creates its own `LomuFloatToast`, so no toast or callback carries over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LomuFloatToast } from './lomuFloatToast'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function recordCallbacks() {
  // One list for all three callbacks, so that their order relative to each other can be compared.
  const events: unknown[] = []
  return {
    events,
    floatIsShowingCallBack: (isShowing: boolean) => events.push(isShowing),
    timerCallback: (secondsLeft: number) => events.push(secondsLeft),
    autoDismissCallback: () => events.push('gone'),
  }
}

test('counts down the seconds, then closes the toast', () => {
  const toasts = new LomuFloatToast()
  const { events, ...callbacks } = recordCallbacks()
  // 4900 ms is cut to 4 whole seconds: the ticks report 3, 2 and 1, and the one at 4000 ms closes
  // the toast.
  toasts.showToast('Ana calls', 'TOP', 4900, callbacks)
  vi.advanceTimersByTime(3999)
  expect(events).toEqual([true, 3, 2, 1])
  vi.advanceTimersByTime(1)
  expect(events.slice(4)).toEqual([false, 'gone'])
  expect(toasts.current).toBeUndefined()
})

test('queues a second toast, and uses its callbacks for both', () => {
  const toasts = new LomuFloatToast()
  const { events, ...callbacks } = recordCallbacks()
  toasts.showToast('first', 'TOP', 3000)
  toasts.showToast('second', 'TOP', 500, callbacks)
  vi.advanceTimersByTime(1000)
  expect(toasts.current?.content).toBe('first')
  toasts.removeCustomToast()
  expect(toasts.current?.content).toBe('second')
  vi.advanceTimersByTime(1000)
  // The 2 comes from the first toast, which was shown without callbacks. The second toast's 500 ms
  // is cut to 0, so its first tick, after a second, already removes it.
  expect(events).toEqual([2, false, true, false, 'gone'])
})

test('removeQueuedCustomToasts() closes the current toast and clears the queue', () => {
  const toasts = new LomuFloatToast()
  for (const text of ['one', 'two', 'three']) toasts.showToast(text, 'TOP', 3000)
  toasts.removeQueuedCustomToasts()
  vi.advanceTimersByTime(5000)
  expect(toasts.current).toBeUndefined()
})
