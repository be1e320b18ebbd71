import { expect, test } from 'vitest'
import { clampOffset, fitWithin } from './zoomGeometry'

const page = { x: 0, y: 0, width: 400, height: 800 }
const wide = fitWithin(page, 1000, 500)

test('a picture stands whole in the middle of its page', () => {
  expect(wide).toEqual({ x: 0, y: 300, width: 400, height: 200 })
})

test.each([
  ['not enlarged: it stays', 1, { x: 50, y: 50 }, { x: 0, y: 0 }],
  [
    'wider than the page: it moves sideways, and stays in the middle of the height',
    2,
    { x: -100, y: 50 },
    { x: -100, y: -400 },
  ],
  ['no further than its left edge', 2, { x: 90, y: 0 }, { x: 0, y: -400 }],
  ['no further than its right edge', 2, { x: -999, y: 0 }, { x: -400, y: -400 }],
  ['higher than the page: it moves both ways', 5, { x: -100, y: -1600 }, { x: -100, y: -1600 }],
])('%s', (_, scale, shift, expected) => {
  const held = clampOffset(shift, scale, wide, page)
  expect([held.x + 0, held.y + 0]).toEqual([expected.x, expected.y])
})
