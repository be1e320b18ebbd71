/*
 * Checks the time limits of both throttles and the life of the loading overlay on a fake clock, so
 * that limits can be tested to the millisecond. The guards and the navigator keep their state in
 * modules, and nothing resets it between tests. The throttle tests therefore use different keys,
 * and the test without a page has to run before those that open one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../navigator/Navigator'
import { ClickGuard } from './ClickGuard'
import { LoadingUtil, LoadStayType } from './LoadingUtil'
import { ThrottleUtils } from './ThrottleUtils'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('throttle() runs one action per key every 1200 ms, unless the key is reset', () => {
  // The calls come at 0, 1199 and 1200 ms. The refused one doesn't renew the start time, or the
  // third would be refused too.
  const results = [0, 1199, 1].map((elapsedMs) => {
    vi.advanceTimersByTime(elapsedMs)
    return ThrottleUtils.throttle(() => {}, 'key')
  })
  expect(results).toEqual([true, false, true])
  ThrottleUtils.reset('key')
  expect(ThrottleUtils.throttle(() => {}, 'key')).toBe(true)
})

test('throttleAsync() runs one action at a time, and accepts the next 1200 ms after a failed one started', async () => {
  const wait = (ms: number) => () => new Promise((resolve) => setTimeout(resolve, ms))
  const slow = ThrottleUtils.throttleAsync(wait(5000), 'sign in')
  // After 2000 ms the 1200 ms limit is over, so only the action that is still running can cause
  // the refusal.
  await vi.advanceTimersByTimeAsync(2000)
  expect(await ThrottleUtils.throttleAsync(wait(0), 'sign in')).toBe(false)
  await vi.advanceTimersByTimeAsync(3000)
  expect(await slow).toBe(true)

  const refuse = () => Promise.reject(new Error('refused'))
  await expect(ThrottleUtils.throttleAsync(refuse, 'sign in')).rejects.toThrow('refused')
  // A failure frees the running key but keeps the start time, so this call is dropped and resolves
  // to false instead of rejecting.
  expect(await ThrottleUtils.throttleAsync(refuse, 'sign in')).toBe(false)
  await vi.advanceTimersByTimeAsync(1200)
  expect(await ThrottleUtils.throttleAsync(async () => {}, 'sign in')).toBe(true)
})

test('ClickGuard lets one tap through every 800 ms, not counting one that throws', () => {
  const tap = vi.fn()
  // The time of the last run is set after the action, so a throwing one leaves it untouched. Taps
  // then come at 0, 799 and 800 ms, and the middle one is dropped.
  expect(() =>
    ClickGuard.run(() => {
      throw new Error('failed')
    }),
  ).toThrow('failed')
  for (const elapsedMs of [0, 799, 1]) {
    vi.advanceTimersByTime(elapsedMs)
    ClickGuard.run(tap)
  }
  expect(tap).toHaveBeenCalledTimes(2)
})

test('the loading overlay needs a page to cover', () => {
  LoadingUtil.show()
  expect(LoadingUtil.loadStayType).toBeUndefined()
})

test('dismiss() ends all loading states', () => {
  void navigator.push({ name: '/Page', kind: 'page', render: () => null })
  LoadingUtil.show(LoadStayType.spinner)
  LoadingUtil.show()
  // Waits are searched from the oldest, so the spinner wins over the later ring.
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.spinner)
  LoadingUtil.dismiss()
  expect(LoadingUtil.loadStayType).toBeUndefined()
})

test('the loading overlay stays until the last task has settled, even if one fails', async () => {
  navigator.replaceAll({ name: '/Page', kind: 'page', render: () => null })
  const failAfter = (ms: number) => new Promise((_, reject) => setTimeout(reject, ms, new Error('No')))
  const [first, second] = [
    LoadingUtil.showWhile(failAfter(1000), LoadStayType.spinner),
    LoadingUtil.showWhile(failAfter(2000)),
  ]
  // Both promises reject while the clock advances. Without a handler by then, they would count as
  // unhandled rejections.
  for (const work of [first, second]) work.catch(() => {})
  const shown = [LoadingUtil.loadStayType]
  for (const _ of [1, 2]) {
    await vi.advanceTimersByTimeAsync(1000)
    shown.push(LoadingUtil.loadStayType)
  }
  expect(shown).toEqual([LoadStayType.spinner, LoadStayType.ring, undefined])
  await expect(first).rejects.toThrow('No')
})
