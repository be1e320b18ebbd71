// @vitest-environment jsdom
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => void vi.useRealTimers())

test('a list tells when it has come to rest, but not while a finger lies on it', async () => {
  Reflect.deleteProperty(window, 'onscrollend')
  vi.resetModules()
  await vi.importActual('./polyfills')
  vi.useFakeTimers()
  const list = document.body.appendChild(document.createElement('ul'))
  const row = list.appendChild(document.createElement('li'))
  const ended = vi.fn()
  list.addEventListener('scrollend', ended)
  const touch = (type: string, touches: object[]) =>
    row.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches }))

  for (let frame = 0; frame < 20; frame++) {
    list.dispatchEvent(new Event('scroll'))
    vi.advanceTimersByTime(16)
  }
  expect(ended).not.toHaveBeenCalled()
  vi.advanceTimersByTime(200)
  expect(ended).toHaveBeenCalledOnce()

  touch('touchstart', [{}])
  list.dispatchEvent(new Event('scroll'))
  // It has scrolled far, and the list has let go of the row.
  row.remove()
  vi.advanceTimersByTime(2000)
  expect(ended).toHaveBeenCalledOnce()
  touch('touchend', [])
  vi.advanceTimersByTime(200)
  expect(ended).toHaveBeenCalledTimes(2)
})
