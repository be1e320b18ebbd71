/*
 * Checks which words withoutMarks keeps of a Markdown text, and that unclosed marks don't slow its
 * patterns down.
 */
import { expect, test } from 'vitest'
import { withoutMarks } from './withoutMarks'

test.each([
  ['How about **lemon *butter* pasta**?', 'How about lemon butter pasta?'],
  ['# Day one\n\n- `code`\n- [x] ~~eggs~~', 'Day one code eggs'],
  ['> see [the map](https://example.com/a_b)', 'see the map'],
  ['2 * 3 * 4 is snake_case_name', '2 * 3 * 4 is snake_case_name'],
  ['- 5 °C\n---\nbrr', '5 °C brr'],
])('%j says %j', (text, words) => {
  expect(withoutMarks(text)).toBe(words)
})

test('a text made to choke on takes no time', () => {
  const start = performance.now()
  // Only the first 1000 characters of each text reach the patterns, as withoutMarks cuts it first.
  for (const mark of ['*a', '**a', '[', '[a](', '`a', ' ', '|-']) withoutMarks(mark.repeat(10_000))
  expect(performance.now() - start).toBeLessThan(200)
})
