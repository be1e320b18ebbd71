/*
 * Keeps the generated type in step with its generator, and checks how old asset paths become URLs.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { generateSvgNameType } from '../../../scripts/pictures'
import { resolveLegacyAssetUrl } from './svgUrl'

test('SvgName.ts lists the files in public/pictures (if it fails, run `npm run pictures`)', () => {
  expect(readFileSync(new URL('./SvgName.ts', import.meta.url), 'utf8')).toBe(generateSvgNameType())
})

// Only ambiguous file names get a prefix, and it's the innermost folder:
// `groupChat/share/selected.png` gives `share_selected`, while `zodiac/aries.png` gives just
// `aries`.
test.each([
  ['assets/images/ic_ai.png', '/pictures/ic_ai.svg'],
  ['assets/icon/zodiac/aries.png', '/pictures/aries.svg'],
  ['assets/groupChat/icon_report.png', '/pictures/groupChat_icon_report.svg'],
  ['assets/groupChat/share/selected.png', '/pictures/share_selected.svg'],
  ['https://a.test/assets/b.png', 'https://a.test/assets/b.png'],
])('converts %s to the URL %s', (source, url) => {
  expect(resolveLegacyAssetUrl(source)).toBe(url)
})
