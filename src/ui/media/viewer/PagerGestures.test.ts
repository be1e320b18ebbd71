// @vitest-environment jsdom
import type { PointerEvent } from 'react'
import { expect, test, vi } from 'vitest'
import { PagerGestures } from './PagerGestures'

/** A pager that shows the first of two images, and functions to swipe and pinch it. */
function openPager() {
  // jsdom has no layout, so the page gets a fixed size of 400 x 800. Half a page is therefore 200
  // pixels.
  const page = document.createElement('div')
  Object.assign(page, {
    setPointerCapture: () => {},
    getBoundingClientRect: () => new DOMRect(0, 0, 400, 800),
  })
  vi.stubGlobal(
    'ResizeObserver',
    class {
      /**
       * Never calls back, so no resize resets the zoom during a test.
       */
      observe() {}
    },
  )
  const onIndexChange = vi.fn()
  const gestures = new PagerGestures(0, { count: 2, onIndexChange })
  gestures.attach(page.appendChild(document.createElement('div')))

  let timeStamp = 0
  const at = (type: string, clientX: number, pointerId = 1) => {
    // Steps of 30 ms make a move of 50 pixels a fast one, at about 1.67 pixels per ms. Two taps in
    // a row end 90 ms apart, soon enough for a double-tap.
    timeStamp += 30
    return { type, clientX, clientY: 400, timeStamp, pointerId, button: 0 } as PointerEvent
  }
  const swipe = (...positions: number[]) => {
    gestures.handlePointerDown(at('pointerdown', positions[0]!))
    // The first move repeats the position of the pointerdown, so a swipe with a single position
    // counts as a tap.
    for (const x of positions) gestures.handlePointerMove(at('pointermove', x))
    gestures.handlePointerUp(at('pointerup', positions.at(-1)!))
  }
  const pinch = (from: number, to: number) => {
    gestures.handlePointerDown(at('pointerdown', 100))
    gestures.handlePointerDown(at('pointerdown', 100 + from, 2))
    gestures.handlePointerMove(at('pointermove', 100 + to, 2))
    gestures.handlePointerUp(at('pointerup', 100 + to, 2))
    gestures.handlePointerUp(at('pointerup', 100))
  }
  return { onIndexChange, swipe, pinch }
}

test('a flick only pans a zoomed image, and it takes a drag over half a page to reach the next one', () => {
  const { onIndexChange, swipe } = openPager()
  // Double-tap to zoom
  for (const tap of [200, 200]) swipe(tap)
  // Each flick covers 150 pixels, less than half a page, and its speed doesn't count while the
  // image is zoomed.
  for (let flick = 0; flick < 4; flick++) swipe(300, 250, 200, 150)
  expect(onIndexChange).not.toHaveBeenCalled()
  swipe(390, 300, 200, 100)
  expect(onIndexChange).toHaveBeenCalledExactlyOnceWith(1)
})

test('an image that is hardly zoomed can be swiped away like any other', () => {
  const { onIndexChange, swipe, pinch } = openPager()
  // Zooms to 204 / 200 = 1.02. That is below 1.1, so lifting the last finger resets the scale to
  // 1.
  pinch(200, 204)
  swipe(300, 250, 200, 150)
  expect(onIndexChange).toHaveBeenCalledExactlyOnceWith(1)
})
