/*
 * Drives the toast functions through the shared `snackBar` on a fake clock and looks at its
 * current card. A card stays for its duration and then slides out for 1000 ms before the next one
 * appears. Because the queue outlives a test, the remaining timers are run after each one, before
 * the real clock returns.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { snackBar } from './SnackBar'
import { showFailToast, showInfoToast, showSuccessToast } from './toastUtil'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
})
const visibleText = () => snackBar.current?.text

test("shows cards one after the other, and doesn't queue the same text twice", () => {
  showFailToast('No network')
  showFailToast('No network')
  showInfoToast('No network')
  showSuccessToast('Saved')
  // Only the text is compared, so the info card is dropped although its kind differs.
  expect(visibleText()).toBe('No network')

  vi.advanceTimersByTime(3999)
  expect(snackBar.isDismissing).toBe(true)
  vi.advanceTimersByTime(1)
  expect(visibleText()).toBe('Saved')

  showFailToast('No network')
  // The first card is gone, so its text can be queued again. It follows "Saved", which takes 2000
  // ms plus 1000 ms to leave.
  vi.advanceTimersByTime(3000)
  expect(visibleText()).toBe('No network')
})

test.each([
  ['is visible', 2900],
  ['slides out', 3900],
])('showing the same text while its card %s gives it the full time again', (_, elapsedMs) => {
  showFailToast('No network')
  const { currentKey } = snackBar
  vi.advanceTimersByTime(elapsedMs)
  showFailToast('No network')
  vi.advanceTimersByTime(2999)
  expect([visibleText(), snackBar.isDismissing]).toEqual(['No network', false])
  vi.advanceTimersByTime(1001)
  // The unchanged key shows that the card was kept, not shown anew. It leaves 4000 ms after the
  // repeated call: 3000 visible and 1000 sliding out.
  expect([visibleText(), snackBar.currentKey]).toEqual([undefined, currentKey])
})

test('dismissing a card shows the next one for its full time', () => {
  showFailToast('One')
  showFailToast('Two')
  snackBar.dismiss()
  vi.advanceTimersByTime(1000)
  expect(visibleText()).toBe('Two')
  // The time of the second card starts when it appears, not when it is queued.
  vi.advanceTimersByTime(2999)
  expect(snackBar.isDismissing).toBe(false)
})

test('shows an error from the background when the user returns to the app', () => {
  const page = Object.assign(new EventTarget(), { visibilityState: 'hidden' })
  vi.stubGlobal('document', page)
  showFailToast('No network')
  vi.advanceTimersByTime(60_000)
  // The card isn't queued while the page is hidden, so its 3000 ms can't run out unseen.
  expect(visibleText()).toBeUndefined()
  page.visibilityState = 'visible'
  page.dispatchEvent(new Event('visibilitychange'))
  expect(visibleText()).toBe('No network')
  vi.unstubAllGlobals()
})

test('ignores an error text that contains "null"', () => {
  showFailToast('Error: null')
  expect(visibleText()).toBeUndefined()
  // The check is case-sensitive, so this text passes.
  showFailToast('Error: Null')
  expect(visibleText()).toBe('Error: Null')
})
