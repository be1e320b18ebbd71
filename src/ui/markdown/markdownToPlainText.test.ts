/*
 * Runs one document with many kinds of blocks and compares the whole string, so indents, tabs and
 * blank lines count too.
 */
import { expect, test } from 'vitest'
import { markdownToPlainText } from './markdownToPlainText'

test('turns lists, tables, code, quotes and links into readable plain text', () => {
  const markdown = `## Two *days*

Some **bold** words, \`code\` and [a map](https://example.com/map).

- **13:00** Lunch
  1. Soup
  2. Fish
- [x] Paid

| Day | Evening |
|---|---|
| 1 | **late** |

\`\`\`ts
a * b * c
\`\`\`

---
> 2 * 3 is https://example.com, ana@example.com

[More][1]

[1]: https://example.com/more`
  // The rule and the link definition leave no gap, because empty blocks are dropped before
  // joining.
  expect(markdownToPlainText(markdown)).toBe(`Two days

Some bold words, code and a map (https://example.com/map).

• 13:00 Lunch
   1. Soup
   2. Fish
• Paid

Day\tEvening
1\tlate

a * b * c

2 * 3 is https://example.com, ana@example.com

More (https://example.com/more)`)
})
