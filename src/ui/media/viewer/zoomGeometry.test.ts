/*
 * Checks the fitting and clamping of an image on one page, whose fitted rectangle all the cases
 * share.
 */
import { expect, test } from 'vitest'
import { clampOffset, fitWithin } from './zoomGeometry'

const page = { x: 0, y: 0, width: 400, height: 800 }
/**
 * The width limits the scale: min(400 / 1000, 800 / 500) = 0.4.
 */
const image = fitWithin(page, 1000, 500)

test('fits an image into the page and centers it', () => {
  expect(image).toEqual({ x: 0, y: 300, width: 400, height: 200 })
})

// At scale 2 the image is 400 high and still fits, so y is fixed at (800 - 400) / 2 - 300 * 2 =
// -400. At scale 5 it is 1000 high, and y may lie between -1700 and -1500.
test.each([
  ['without zoom stays where it is', 1, { x: 50, y: 50 }, { x: 0, y: 0 }],
  ['wider than the page only moves sideways', 2, { x: -100, y: 50 }, { x: -100, y: -400 }],
  ['stops at its left edge', 2, { x: 90, y: 0 }, { x: 0, y: -400 }],
  ['stops at its right edge', 2, { x: -999, y: 0 }, { x: -400, y: -400 }],
  ['larger than the page moves in both directions', 5, { x: -100, y: -1600 }, { x: -100, y: -1600 }],
])('an image %s', (_, scale, offset, expected) => {
  const clamped = clampOffset(offset, scale, image, page)
  // Adding 0 turns -0 into 0.
  expect([clamped.x + 0, clamped.y + 0]).toEqual([expected.x, expected.y])
})
