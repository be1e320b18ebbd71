import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { LomuFloatToast } from './lomuFloatToast'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function listener() {
  const heard: unknown[] = []
  return {
    heard,
    floatIsShowingCallBack: (isShowing: boolean) => heard.push(isShowing),
    timerCallback: (secondsLeft: number) => heard.push(secondsLeft),
    autoDismissCallback: () => heard.push('gone'),
  }
}

test('counts the seconds down and then goes', () => {
  const toasts = new LomuFloatToast()
  const { heard, ...callbacks } = listener()
  toasts.showToast('Ana calls', 'TOP', 4900, callbacks)
  vi.advanceTimersByTime(3999)
  expect(heard).toEqual([true, 3, 2, 1])
  vi.advanceTimersByTime(1)
  expect(heard.slice(4)).toEqual([false, 'gone'])
  expect(toasts.current).toBeUndefined()
})

test('the next waits for the one on screen; the last caller hears of both', () => {
  const toasts = new LomuFloatToast()
  const { heard, ...callbacks } = listener()
  toasts.showToast('first', 'TOP', 3000)
  toasts.showToast('second', 'TOP', 500, callbacks)
  vi.advanceTimersByTime(1000)
  expect(toasts.current?.content).toBe('first')
  toasts.removeCustomToast()
  expect(toasts.current?.content).toBe('second')
  vi.advanceTimersByTime(1000)
  expect(heard).toEqual([2, false, true, false, 'gone'])
})

test('all can be taken away at once', () => {
  const toasts = new LomuFloatToast()
  for (const text of ['one', 'two', 'three']) toasts.showToast(text, 'TOP', 3000)
  toasts.removeQueuedCustomToasts()
  vi.advanceTimersByTime(5000)
  expect(toasts.current).toBeUndefined()
})
