// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { TextMiddleEslipUtil } from './TextMiddleEslipUtil'

test.each([
  ['Our garden', 10, 'Our garden'],
  ['Our little garden', 9, 'Our...den'],
  // An emoji or a Thai syllable counts as one character, although it consists of several code points.
  ['👩‍👩‍👧‍👦👍🏽🇹🇭👩‍👩‍👧‍👦👍🏽🇹🇭', 5, '👩‍👩‍👧‍👦...🇹🇭'],
  ['ที่นี่ที่นี่ที่นี่', 5, 'ที่...นี่'],
  ['Our garden', 3, '...'],
])('"%s" in the width of %i characters → "%s"', (text, width, expected) => {
  const measureText = (part: string) => ({ width: [...new Intl.Segmenter().segment(part)].length })
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue({ measureText } as never)
  expect(TextMiddleEslipUtil.getMiddleEllipsisText(text, '', width)).toBe(expected)
})
