/*
 * Checks position, size, angle and mirroring of a face against one fixed guide, changing the
 * well-placed face below a little in each case.
 */
import { expect, test } from 'vitest'
import { isFaceAlignedWithGuide } from './isFaceAlignedWithGuide'

const screen = { width: 400, height: 800 }
const guide = { x: 200, y: 350, width: 300, height: 350 }
/** Covers the screen at twice its size, which crops 100 pixels on each side. */
const frame = { width: 400, height: 400 }
/**
 * Its center (200, 175) lands on the screen at (200, 350), exactly the guide's center. Its width
 * becomes 240, within the allowed 120 to 420.
 */
const face = { left: 140, top: 115, width: 120, height: 120 }

test.each([
  ['in the middle', {}, true],
  ['too far to the side', { left: 200 }, false],
  ['too low', { top: 240 }, false],
  ['too small', { left: 175, width: 50 }, false],
  ['too near', { left: 90, width: 220 }, false],
  ['turned as far as it may be', { yaw: 20, roll: -20 }, true],
  ['turned away', { yaw: -21 }, false],
  ['leaning', { roll: 21 }, false],
])('a face %s → $2', (_, change, expected) => {
  expect(isFaceAlignedWithGuide({ ...face, ...change }, frame, screen, guide, false)).toBe(expected)
})

test('mirrors the position of the face for a front camera', () => {
  // The face's center lies 40 pixels right of the frame's middle, so it appears at x = 280, or at
  // 120 when mirrored. The latter is 160 away from the guide, and 105 is allowed.
  const guideOnTheRight = { ...guide, x: 280 }
  const faceOnTheRight = { ...face, left: 180 }
  expect(isFaceAlignedWithGuide(faceOnTheRight, frame, screen, guideOnTheRight, false)).toBe(true)
  expect(isFaceAlignedWithGuide(faceOnTheRight, frame, screen, guideOnTheRight, true)).toBe(false)
})
