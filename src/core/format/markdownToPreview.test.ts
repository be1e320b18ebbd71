/*
 * Compares whole previews with the expected plain text, then limits the time for repetitive input.
 * Streaming stays off throughout, so no row completes partial Markdown.
 */
import { expect, test } from 'vitest'
import { markdownToPreview } from './markdownToPreview'

// List markers become line breaks that split paragraphs, so the star in "- *a" can't pair with the
// one in "- b*" and both stay.
test.each([
  ['How about **lemon *butter* pasta**?', 'How about lemon butter pasta?'],
  ['# Day one\n\n- **`code`**\n- [x] ~~eggs~~', 'Day one code eggs'],
  ['> see [the map](https://example.com/a_b_(c))', 'see the map'],
  ['*Only* *.jpg、*.png or *.*', 'Only *.jpg、*.png or *.*'],
  ['**Delete *.*** or *delete *.**, **Delete *.log**', 'Delete *.* or delete *.*, Delete *.log'],
  ['**Watch *Before Sunrise*.** _영화 *기생충*._ (*.*)', 'Watch Before Sunrise. 영화 기생충. (*.*)'],
  ['2 * 3 * 4 is snake_case_name', '2 * 3 * 4 is snake_case_name'],
  ['From \\$5 in a 4\\* hotel with a \\`view\\`', 'From $5 in a 4* hotel with a `view`'],
  ['a**2 + b**2, 138****5678, 138****1234', 'a**2 + b**2, 138****5678, 138****1234'],
  ['合計（税込）**3,300円**です, f(**a), g(**b), **~~a~~**', '合計（税込）3,300円です, f(**a), g(**b), a'],
  ['- *a\n- b*\n\n**c\n\nd**', '*a b* **c d**'],
  ['`__init__` and `[a](b)` at https://a.test/_b_', '__init__ and [a](b) at https://a.test/_b_'],
  ['So:\n```py\nA = 1\n\ndef __init__(a, **b):\n```\n**Or**', 'So: A = 1 def __init__(a, **b): Or'],
  [
    'In 1937[[1]](https://a.test) or 38[1], see [docs][1]; m[0][1]\n|x| < 3\n\n[1]: https://a.test',
    'In 1937[1] or 38[1], see docs; m[0][1] |x| < 3',
  ],
  [
    'So:\n\n| Day | Plan |\n|:--|---|\n| 1 | **Lunch** |\n| 2 | - |\n\nFine?',
    'So: Day · Plan · 1 · Lunch · 2 Fine?',
  ],
  ['- 5 °C\n---\nbrr', '5 °C brr'],
])('%j → %j', (text, plainText) => {
  expect(markdownToPreview(text)).toBe(plainText)
})

test('strips text that is made to cause backtracking in less than 200 ms', () => {
  // CPU time, because other tests may keep the machine busy.
  const start = process.cpuUsage()
  // Only the first 1000 characters of each text are converted, so the limit covers that length,
  // not the full repetition.
  for (const mark of ['*a', '**a', '[', '[a](', '`a', ' ', '|-', '|\n', '[a](('])
    markdownToPreview(mark.repeat(10_000))
  // These are 400 + 590 + 1 = 991 characters, so the "x" survives the cut at 1000 and the blank
  // run doesn't reach the end of the text.
  markdownToPreview(`${'\n'.repeat(400)}${' '.repeat(590)}x`)
  // The difference is in microseconds, hence the division.
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(200)
})
