// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { decodeHtmlEntities } from './decodeHtmlEntities'
import { markdownToPreview } from './markdownToPreview'

// The browser reads "&nothing;" as "¬" plus "hing;", and the leftover semicolon makes the function
// return the whole name unchanged.
test.each([
  ['&copy; 2030 &mdash; A&amp;B', '© 2030 — A&B'],
  ['&#39;&#x1F600;&#39; &Eacute;&eacute;', "'😀' Éé"],
  // Decodes only once, so that text about entities stays readable.
  ['&amp;copy; &lt;/textarea>&lt;b>', '&copy; </textarea><b>'],
  ['&nothing; R&D; a & b &', '&nothing; R&D; a & b &'],
])('%s → %s', (text, expected) => expect(decodeHtmlEntities(text)).toBe(expected))

// Entities are decoded after the marks are stripped, so a decoded character can't act as Markdown.
test('markdownToPreview() decodes HTML entities, too', () => {
  expect(markdownToPreview('**Salt &amp; pepper**')).toBe('Salt & pepper')
})
