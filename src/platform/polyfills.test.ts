// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => void vi.useRealTimers())

test('fires scrollend after the last scroll event, but not while a finger is on the list', async () => {
  // The polyfill installs itself only if `window` lacks this property, so it must go before the
  // import.
  Reflect.deleteProperty(window, 'onscrollend')
  vi.resetModules()
  await vi.importActual('./polyfills')
  vi.useFakeTimers()
  const list = document.body.appendChild(document.createElement('ul'))
  const row = list.appendChild(document.createElement('li'))
  const onScrollEnd = vi.fn()
  list.addEventListener('scrollend', onScrollEnd)
  const dispatchTouch = (type: string, touches: object[]) =>
    row.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches }))

  // These events span 320 ms, more than the delay of 150 ms, but each one restarts the timer after
  // 16 ms.
  for (let frame = 0; frame < 20; frame++) {
    list.dispatchEvent(new Event('scroll'))
    vi.advanceTimersByTime(16)
  }
  expect(onScrollEnd).not.toHaveBeenCalled()
  vi.advanceTimersByTime(200)
  expect(onScrollEnd).toHaveBeenCalledOnce()

  dispatchTouch('touchstart', [{}])
  list.dispatchEvent(new Event('scroll'))
  // Virtualized lists remove rows that are scrolled out of view, even the touched one.
  row.remove()
  // During a touch, the expired timer starts again instead of firing.
  vi.advanceTimersByTime(2000)
  expect(onScrollEnd).toHaveBeenCalledOnce()
  // The removed row's events no longer bubble to the window, so only a listener on the row itself
  // notices this one.
  dispatchTouch('touchend', [])
  vi.advanceTimersByTime(200)
  expect(onScrollEnd).toHaveBeenCalledTimes(2)
})
