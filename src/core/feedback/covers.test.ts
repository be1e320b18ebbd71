// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { navigator, type Route } from '../navigator/Navigator'
import { LoadingUtil } from './LoadingUtil'
import { loadingIndicator } from './loadingIndicator'

const page = (name: string): Route => ({ name, kind: 'page', render: () => null })
/**
 * `history.back()` takes effect later, so the listener is registered first and the promise
 * resolves once the step has happened.
 */
const goBack = async () => {
  const moved = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
  history.back()
  await moved
}

beforeEach(() => {
  navigator.replaceAll(page('/Home'))
  void navigator.push(page('/A'))
})

test('a ring ends when the user has left the page, and not when the app itself changes pages', async () => {
  LoadingUtil.show()
  // This handler takes the first back step. /A therefore stays on top and its ring goes on.
  navigator.pushBackHandler(() => {})
  await goBack()
  expect([navigator.top?.name, LoadingUtil.loadStayType]).toEqual(['/A', 2])
  // What is opened meanwhile, say by a link, can be used.
  void navigator.push(page('/Link'))
  // /A is still on the stack but no longer on top, so its wait is kept and merely hidden.
  expect(LoadingUtil.loadStayType).toBeUndefined()
  await goBack()
  expect(LoadingUtil.loadStayType).toBe(2)
  navigator.pushReplacement(page('/B'))
  // The replaced /A is off the stack, which the getter also accepts, so the ring now shows over
  // /B. The next back step drops that wait, because its page is gone.
  expect(LoadingUtil.loadStayType).toBe(2)
  await goBack()
  expect([navigator.top?.name, LoadingUtil.loadStayType]).toEqual(['/Home', undefined])
})

test('what can be cancelled covers only the page that waits, where back cancels it', async () => {
  const cancel = vi.fn()
  loadingIndicator.show('Saving…', cancel)
  void navigator.push(page('/Call'))
  expect(loadingIndicator.isVisible).toBe(false)
  await goBack()
  // The first back step only closes /Call. The second one reaches the indicator's own handler,
  // which cancels and leaves /A open.
  expect([loadingIndicator.isVisible, cancel.mock.calls.length]).toEqual([true, 0])
  await goBack()
  expect([navigator.top?.name, loadingIndicator.isVisible, cancel.mock.calls.length]).toEqual([
    '/A',
    false,
    1,
  ])

  // Without a cancel function no page is remembered, so /B doesn't hide the box; only a route that
  // blocks back does.
  loadingIndicator.show()
  void navigator.push(page('/B'))
  expect(loadingIndicator.isVisible).toBe(true)
  void navigator.push({ ...page('/Call'), isDismissible: false })
  expect(loadingIndicator.isVisible).toBe(false)
  loadingIndicator.dismiss()
})

test('a notification that leads elsewhere leaves no ring behind, and a dialog that the app closes does', () => {
  void navigator.push({ ...page('/Dialog'), kind: 'dialog' })
  LoadingUtil.show()
  navigator.pop()
  // The wait belongs to the closed dialog, whose kind isn't 'page', so it survives. `popToFirst()`
  // then closes the page /A, which ends it; otherwise it would show up again over /Chat.
  expect(LoadingUtil.loadStayType).toBe(2)
  navigator.popToFirst()
  void navigator.push(page('/Chat'))
  expect(LoadingUtil.loadStayType).toBeUndefined()
})
