// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { withCharacters } from './withCharacters'
import { withoutMarks } from './withoutMarks'

// The browser knows "&not", so it reads "&nothing;" as "¬hing;"; the semicolon left at the end
// tells withCharacters to keep the name.
test.each([
  ['&copy; 2030 &mdash; A&amp;B', '© 2030 — A&B'],
  ['&#39;&#x1F600;&#39; &Eacute;&eacute;', "'😀' Éé"],
  // Read once: what somebody writes about a character stays.
  ['&amp;copy; &lt;/textarea>&lt;b>', '&copy; </textarea><b>'],
  ['&nothing; R&D; a & b &', '&nothing; R&D; a & b &'],
])('%s reads as %s', (text, expected) => expect(withCharacters(text)).toBe(expected))

test('also where a text has no room for its marks', () => {
  // Names are read last, after the marks are gone.
  expect(withoutMarks('**Salt &amp; pepper**')).toBe('Salt & pepper')
})
