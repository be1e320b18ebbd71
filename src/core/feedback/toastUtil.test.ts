import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from './SnackBar'
import { showFailToast, showInfoToast, showSuccessToast } from './toastUtil'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
})
const shown = () => snackBar.current?.text

test('cards come one after the other, and a repeated text counts once until its card has closed', () => {
  showFailToast('No network')
  showFailToast('No network')
  showInfoToast('No network')
  showSuccessToast('Saved')
  expect(shown()).toBe('No network')

  vi.advanceTimersByTime(3999)
  expect(snackBar.isDismissing).toBe(true)
  vi.advanceTimersByTime(1)
  expect(shown()).toBe('Saved')

  showFailToast('No network')
  vi.advanceTimersByTime(3000)
  expect(shown()).toBe('No network')
})

test.each([
  ['stands', 2900],
  ['slides away', 3900],
])('a card that is asked for again while it %s stays for its whole time', (_, time) => {
  showFailToast('No network')
  const { currentKey } = snackBar
  vi.advanceTimersByTime(time)
  showFailToast('No network')
  vi.advanceTimersByTime(2999)
  expect([shown(), snackBar.isDismissing]).toEqual(['No network', false])
  vi.advanceTimersByTime(1001)
  expect([shown(), snackBar.currentKey]).toEqual([undefined, currentKey])
})

test('a card that is tapped away makes room for the next', () => {
  showFailToast('One')
  showFailToast('Two')
  snackBar.dismiss()
  vi.advanceTimersByTime(1000)
  expect(shown()).toBe('Two')
  vi.advanceTimersByTime(2999)
  expect(snackBar.isDismissing).toBe(false)
})

test('what failed while nobody looked is told on return', () => {
  const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' })
  vi.stubGlobal('document', page)
  showFailToast('No network')
  vi.advanceTimersByTime(60_000)
  expect(shown()).toBeUndefined()
  page.visibilityState = 'visible'
  page.dispatchEvent(new Event('visibilitychange'))
  expect(shown()).toBe('No network')
  vi.unstubAllGlobals()
})

test('a failure text put together from an absent value is not shown', () => {
  showFailToast('Error: null')
  expect(shown()).toBeUndefined()
  showFailToast('Error: Null')
  expect(shown()).toBe('Error: Null')
})
