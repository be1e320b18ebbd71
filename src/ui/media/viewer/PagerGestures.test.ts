// @vitest-environment jsdom
import type { PointerEvent } from 'react'
import { expect, test, vi } from 'vitest'
import { PagerGestures } from './PagerGestures'

test('a flick moves an enlarged picture, and only half a page turns to the next', () => {
  const page = document.createElement('div')
  Object.assign(page, {
    setPointerCapture: () => {},
    getBoundingClientRect: () => new DOMRect(0, 0, 400, 800),
  })
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
    },
  )
  const onIndexChange = vi.fn()
  const gestures = new PagerGestures(0, { count: 2, onIndexChange })
  gestures.attach(page.appendChild(document.createElement('div')))

  let timeStamp = 0
  const at = (type: string, clientX: number) => {
    timeStamp += 30
    return { type, clientX, clientY: 400, timeStamp, pointerId: 1, button: 0 } as PointerEvent
  }
  const swipe = (...way: number[]) => {
    gestures.down(at('pointerdown', way[0]!))
    for (const x of way) gestures.move(at('pointermove', x))
    gestures.up(at('pointerup', way.at(-1)!))
  }

  for (const tap of [200, 200]) swipe(tap)
  for (let flick = 0; flick < 4; flick++) swipe(300, 250, 200, 150)
  expect(onIndexChange).not.toHaveBeenCalled()
  swipe(390, 300, 200, 100)
  expect(onIndexChange).toHaveBeenCalledExactlyOnceWith(1)
})
