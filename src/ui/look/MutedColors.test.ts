import { expect, test } from 'vitest'
import { MutedColors } from './MutedColors'

test.each([
  [0, '#9b6078'],
  [1, '#664d35'],
])('timestamp %i gives the muted color %s', (time, color) => {
  expect(MutedColors.mutedColor(time)).toBe(color)
})
