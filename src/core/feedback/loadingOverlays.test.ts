// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { navigator, type Route } from '../navigator/Navigator'
import { LoadingUtil, LoadStayType } from './LoadingUtil'
import { progressPopup } from './progressPopup'

const page = (name: string): Route => ({ name, kind: 'page', render: () => null })
/**
 * The listener has to be in place before the step back, which the browser history carries out
 * asynchronously.
 */
const goBack = async () => {
  const popped = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
  history.back()
  await popped
}

beforeEach(() => {
  navigator.replaceAll(page('/Home'))
  void navigator.push(page('/A'))
})

test('the loading overlay closes when the user leaves the page, but not when the app replaces it', async () => {
  LoadingUtil.show()
  // Uses up the first back step, so the user stays on /A and loading isn't interrupted.
  navigator.pushBackHandler(() => {})
  await goBack()
  expect([navigator.top?.name, LoadingUtil.loadStayType]).toEqual(['/A', LoadStayType.ring])
  // A page that is opened meanwhile, for example by a link, stays usable.
  void navigator.push(page('/Link'))
  // The wait still exists, but its page is on the stack below the top one, so no indicator is
  // returned.
  expect(LoadingUtil.loadStayType).toBeUndefined()
  await goBack()
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
  navigator.pushReplacement(page('/B'))
  // `pushReplacement()` counts neither as going back nor as closing a page here, so the wait
  // outlives /A and covers /B until the back step below.
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
  await goBack()
  expect([navigator.top?.name, LoadingUtil.loadStayType]).toEqual(['/Home', undefined])
})

test('an indicator that can be cancelled covers only its own page, and back cancels it', async () => {
  const cancel = vi.fn()
  progressPopup.show('Saving…', cancel)
  void navigator.push(page('/Call'))
  expect(progressPopup.isVisible).toBe(false)
  await goBack()
  // Closing /Call makes the waiting page the top one again, so the box reappears without being
  // cancelled. Only the next back step runs `cancel`, and it doesn't close /A.
  expect([progressPopup.isVisible, cancel.mock.calls.length]).toEqual([true, 0])
  await goBack()
  expect([navigator.top?.name, progressPopup.isVisible, cancel.mock.calls.length]).toEqual(['/A', false, 1])

  progressPopup.show()
  void navigator.push(page('/B'))
  // Shown without `cancel`, the box isn't tied to a page and stays visible over /B. The route that
  // can't be dismissed hides it.
  expect(progressPopup.isVisible).toBe(true)
  void navigator.push({ ...page('/Call'), isDismissible: false })
  expect(progressPopup.isVisible).toBe(false)
  // The popup is shared by the tests in this module, so it mustn't stay open.
  progressPopup.dismiss()
})

test('the loading overlay stays when the app closes its dialog, but not when the app closes its page', () => {
  void navigator.push({ ...page('/Dialog'), kind: 'dialog' })
  LoadingUtil.show()
  navigator.pop()
  // The wait started on the dialog, and closing a dialog doesn't end waits. Closing the page /A
  // does, and it clears each wait whose route has left the stack, including this one.
  expect(LoadingUtil.loadStayType).toBe(LoadStayType.ring)
  navigator.popToFirst()
  void navigator.push(page('/Chat'))
  expect(LoadingUtil.loadStayType).toBeUndefined()
})
