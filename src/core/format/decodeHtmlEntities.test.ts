// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { decodeHtmlEntities } from './decodeHtmlEntities'
import { stripMarkdown } from './stripMarkdown'

test.each([
  ['&copy; 2030 &mdash; A&amp;B', '© 2030 — A&B'],
  ['&#39;&#x1F600;&#39; &Eacute;&eacute;', "'😀' Éé"],
  // Decodes only once, so that text about entities stays readable.
  ['&amp;copy; &lt;/textarea>&lt;b>', '&copy; </textarea><b>'],
  ['&nothing; R&D; a & b &', '&nothing; R&D; a & b &'],
])('%s → %s', (text, expected) => expect(decodeHtmlEntities(text)).toBe(expected))

test('stripMarkdown() decodes HTML entities, too', () => {
  expect(stripMarkdown('**Salt &amp; pepper**')).toBe('Salt & pepper')
})
