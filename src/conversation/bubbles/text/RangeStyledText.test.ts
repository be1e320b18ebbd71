/*
 * Checks where ranges cut a text, with both ends inclusive: [1, 2] covers "bc". A reversed range
 * styles nothing but still cuts, so [3, 1] gives the bounds 3 and 2 and the parts "ab", "c" and
 * "def".
 */
import { expect, test } from 'vitest'
import { segmentsOf } from './RangeStyledText'

test.each([
  [{ undertint: [[1, 2]] }, ['a', 'bc grey', 'def']],
  [{ italic: [['0', '5']] }, ['abcdef italic']],
  [{ undertint: [[-2, 1]], italic: [[1, 99]] }, ['a grey', 'b grey italic', 'cdef italic']],
  [{ undertint: [[3, 1]] }, ['ab', 'c', 'def']],
  [{ undertint: 'all', italic: [[1], null, ['x', 2]] }, ['abcdef']],
])('%j splits "abcdef" into %j', (styles, expected) => {
  const segments = segmentsOf('abcdef', styles).map(
    ({ text, isGrey, isItalic }) => text + (isGrey ? ' grey' : '') + (isItalic ? ' italic' : ''),
  )
  expect(segments).toEqual(expected)
})
