// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { decodeHtmlEntities } from './decodeHtmlEntities'
import { stripMarkdown } from './stripMarkdown'

test.each([
  ['&copy; 2030 &mdash; A&amp;B', '© 2030 — A&B'],
  ['&#39;&#x1F600;&#39; &Eacute;&eacute;', "'😀' Éé"],
  // Read once: what somebody writes about a character stays.
  ['&amp;copy; &lt;/textarea>&lt;b>', '&copy; </textarea><b>'],
  ['&nothing; R&D; a & b &', '&nothing; R&D; a & b &'],
])('%s reads as %s', (text, expected) => expect(decodeHtmlEntities(text)).toBe(expected))

test('also where a text has no room for its marks', () => {
  expect(stripMarkdown('**Salt &amp; pepper**')).toBe('Salt & pepper')
})
