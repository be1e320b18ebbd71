/*
 * Compares the generated list of names with fresh output of its generator, and checks how stored
 * names become addresses.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pictureNames } from '../../../scripts/pictures'
import { pictureOrUrl } from './picture'

test('the list of names is up to date with the drawings', () => {
  expect(readFileSync(new URL('./PictureName.ts', import.meta.url), 'utf8')).toBe(pictureNames())
})

test('a stored file name leads to the drawing, an address stays', () => {
  expect(pictureOrUrl('assets/images/ic_ai.png')).toBe('/pictures/ic_ai.svg')
  // Contains `assets/` too, but the pattern matches it only at the start.
  expect(pictureOrUrl('https://a.test/assets/b.png')).toBe('https://a.test/assets/b.png')
})
