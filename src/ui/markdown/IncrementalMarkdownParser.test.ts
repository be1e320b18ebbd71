import { expect, test } from 'vitest'
import { IncrementalMarkdownParser } from './IncrementalMarkdownParser'

const describeBlocks = (text: string) =>
  new IncrementalMarkdownParser().parse(text).map((block) => `${block.type} ${JSON.stringify(block.raw)}`)

test('reuses finished blocks while a text is streaming, and ends up with the same result as parsing it at once', () => {
  const text =
    'Hi **Ana**\n\n- a\n- b\n\n\n| x | y |\n|---|---|\n| 1 | 2 |\n\n```ts\nlet a = 1\n\n*/\n```\n\n# End\ntail'
  const parser = new IncrementalMarkdownParser()
  let previous = parser.parse('', true)
  for (let length = 1; length <= text.length; length++) {
    const blocks = parser.parse(text.slice(0, length), true)
    for (const [index, block] of previous.slice(0, -1).entries()) expect(blocks[index]).toBe(block)
    previous = blocks
  }
  expect(previous.map(({ raw, type }) => `${type} ${JSON.stringify(raw)}`)).toEqual(describeBlocks(text))
  expect(previous.map(({ type }) => type)).toEqual([
    'paragraph',
    'list',
    'table',
    'code',
    'heading',
    'paragraph',
  ])
})

test.each([
  ['we land **', 'we land'],
  ['we *land **`', 'we *land*'],
  ['we land **at el', 'we land **at el**'],
  ['we land **at eleven*', 'we land **at eleven**'],
  ['we land **at eleven** and', 'we land **at eleven** and'],
  ['a *pastel de', 'a *pastel de*'],
  ['call `groupB', 'call `groupB`'],
  ['see [the map](https://exa', 'see the map'],
  ['see [the map](https://example.com "On', 'see the map'],
  ['see [the map](https://example.com/a_(b)', 'see the map'],
  ['so ![the ma', 'so '],
  ['so ![](https://example.com/a.png "On a', 'so '],
  ['2 * 3, (a+b)*c and *.log', '2 * 3, (a+b)*c and *.log'],
  ['***now**', '***now***'],
  ['***now*** \\*', '***now*** \\*'],
  ['- **a\n', '- **a**\n'],
  ['- rm *.log\n- and', '- rm *.log\n- and'],
  ['See [it][1].\n\n[1]: htt', 'See [it][1].\n\n'],
  ['at ~~ten~', 'at ~~ten~~'],
  ['at __ten_', 'at __ten__'],
  ['**see `f(**kwargs', '**see `f(**kwargs`**'],
  ['see [the ma', 'see the ma'],
  ['see [the map][1', 'see the map'],
  ['[![Watch it](https://exa', ''],
  ['in 1937[1](https://exa', 'in 1937[1]'],
  ['in 1937[1', 'in 1937[1'],
  ['list[0', 'list[0'],
  ['- [x', '- [x'],
  ['We need:\n-', 'We need:'],
  ['So:\n\n42', 'So:\n\n42'],
  ['- We need:\n  - ~~', '- We need:'],
  ['1. a\n   ```\n   b\n   ```\n2. **c', '1. a\n   ```\n   b\n   ```\n2. **c**'],
  ['| a | b', '| a | b|\n|-|-|'],
  ['| a | b |', '| a | b |\n|-|-|'],
  ['| a | b |\n|--', '| a | b |\n|-|-|'],
])('completes the partial text %j to %j', (text, expected) => {
  expect(
    new IncrementalMarkdownParser()
      .parse(text, true)
      .map(({ raw }) => raw)
      .join(''),
  ).toBe(expected)
})

test('a growing list stays a single list, even after a pause in the stream', () => {
  const text = '1. a\n\n1. b\n\n1. c'
  const noPause = -1
  for (const pause of [noPause, '1. a\n\n1'.length]) {
    const parser = new IncrementalMarkdownParser()
    for (let length = 1; length <= text.length; length++) {
      parser.parse(text.slice(0, length), true)
      if (length === pause) parser.parse(text.slice(0, length))
    }
    expect(parser.parse(text)).toHaveLength(1)
  }
})

test('resolves links defined at the end of the text, even if only its beginning is shown', () => {
  const text =
    'Calm.\n\nSee [the map][1], [the map][2].\n\n- [x][1]\n\n[1]: https://map.test\n[2]: <https://two.test> "Two"\n'
  const beginning = text.slice(0, 45)
  const parser = new IncrementalMarkdownParser()
  const links = (blocks: readonly unknown[]) =>
    [...JSON.stringify(blocks).matchAll(/"type":"link".*?"href":"(.+?)"/g)].map(([, href]) => href)
  const previous = parser.parse(beginning)
  expect(links(previous)).toEqual([])
  const truncated = parser.parse(beginning, false, text)
  expect(truncated[0]).toBe(previous[0])
  expect(links(truncated)).toEqual(['https://map.test', 'https://two.test'])
  expect(links(parser.parse(text))).toEqual(['https://map.test', 'https://two.test', 'https://map.test'])
})

test('returns 5000 nested quotes as a single block instead of throwing', () => {
  expect(describeBlocks('>'.repeat(5000))).toHaveLength(1)
})

test('parses very long words and thousands of unclosed marks in less than 5 seconds', () => {
  // Measures CPU time, because other tests may keep the machine busy.
  const start = process.cpuUsage()
  for (const part of ['a', 'http:', 'www.。', '[[', '[a](b', '*a', '_a* '])
    new IncrementalMarkdownParser().parse(part.repeat(100_000 / part.length), true)
  expect(process.cpuUsage(start).user / 1000).toBeLessThan(5000)
})
