// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { VisibleItemsListener } from './VisibleItemsListener'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** A list of rows 10 high, of which a window 25 high is seen. */
function list(count: number) {
  const scroller = document.createElement('div')
  let offset = 0
  const place = (element: Element, top: () => number, height: number) => {
    element.getBoundingClientRect = () => ({ top: top(), bottom: top() + height }) as DOMRect
  }
  place(scroller, () => 0, 25)
  for (let index = 0; index < count; index++) {
    const row = document.createElement('p')
    row.dataset.index = String(index)
    place(row, () => index * 10 - offset, 10)
    scroller.append(row)
  }
  const scroll = (to: number) => {
    offset = to
    scroller.dispatchEvent(new Event('scroll'))
  }
  return { scroller, scroll }
}

test('tells after a pause in scrolling what is seen, and only what is new', () => {
  const { scroller, scroll } = list(6)
  const heard = vi.fn()
  let items = ['a', 'b', 'c', 'd', 'e']
  const listener = new VisibleItemsListener(scroller, () => items, heard)
  vi.advanceTimersByTime(150)
  expect(heard).toHaveBeenLastCalledWith(['a', 'b', 'c'])

  for (const offset of [10, 20, 30]) {
    scroll(offset)
    vi.advanceTimersByTime(50)
  }
  scroll(32)
  vi.advanceTimersByTime(150)
  // The sixth row has no item any more.
  expect(heard).toHaveBeenLastCalledWith(['d', 'e'])
  scroll(33)
  vi.advanceTimersByTime(150)
  expect(heard).toHaveBeenCalledTimes(2)

  items = []
  scroll(34)
  vi.advanceTimersByTime(150)
  expect(heard).toHaveBeenLastCalledWith(undefined)

  items = ['a', 'b', 'c', 'd', 'e']
  scroll(0)
  listener.dispose()
  vi.advanceTimersByTime(1000)
  expect(heard).toHaveBeenCalledTimes(3)
})
