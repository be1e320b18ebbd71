// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { VisibleItemsListener } from './VisibleItemsListener'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** List with rows of 10px in a viewport of 25px. */
function createList(count: number) {
  // jsdom has no layout, so the test supplies the positions itself.
  const scroller = document.createElement('div')
  let offset = 0
  const setPosition = (element: Element, top: () => number, height: number) => {
    element.getBoundingClientRect = () => ({ top: top(), bottom: top() + height }) as DOMRect
  }
  setPosition(scroller, () => 0, 25)
  for (let index = 0; index < count; index++) {
    const row = document.createElement('p')
    row.dataset.index = String(index)
    // Reads `offset` at each call, so that rows move with it: after scrolling to 32, the row with
    // index 3 is at 30 - 32 = -2 and still sticks out by 8px.
    setPosition(row, () => index * 10 - offset, 10)
    scroller.append(row)
  }
  const scroll = (to: number) => {
    offset = to
    scroller.dispatchEvent(new Event('scroll'))
  }
  return { scroller, scroll }
}

test('reports the visible items when scrolling pauses, but only if they have changed', () => {
  const { scroller, scroll } = createList(6)
  const onVisibleItemsChanged = vi.fn()
  let items = ['a', 'b', 'c', 'd', 'e']
  const listener = new VisibleItemsListener(scroller, () => items, onVisibleItemsChanged)
  vi.advanceTimersByTime(150)
  expect(onVisibleItemsChanged).toHaveBeenLastCalledWith(['a', 'b', 'c'])

  // Each event comes 50 ms after the previous one and restarts the delay of 150 ms, so none of
  // these positions is reported.
  for (const offset of [10, 20, 30]) {
    scroll(offset)
    vi.advanceTimersByTime(50)
  }
  // The viewport now covers 32 to 57, which touches the rows with index 3, 4 and 5.
  scroll(32)
  vi.advanceTimersByTime(150)
  // The sixth row is visible, but has no item.
  expect(onVisibleItemsChanged).toHaveBeenLastCalledWith(['d', 'e'])
  // Covers 33 to 58, so the same rows: the count stays at two.
  scroll(33)
  vi.advanceTimersByTime(150)
  expect(onVisibleItemsChanged).toHaveBeenCalledTimes(2)

  // Without items, the third report is `undefined` instead of an empty array.
  items = []
  scroll(34)
  vi.advanceTimersByTime(150)
  expect(onVisibleItemsChanged).toHaveBeenLastCalledWith(undefined)

  items = ['a', 'b', 'c', 'd', 'e']
  // Leaves a check pending, which `dispose` has to cancel.
  scroll(0)
  listener.dispose()
  vi.advanceTimersByTime(1000)
  expect(onVisibleItemsChanged).toHaveBeenCalledTimes(3)
})
