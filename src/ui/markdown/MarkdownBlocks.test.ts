/*
 * Compares reading a text piece by piece with reading it in one go, and checks how unfinished and
 * extremely nested input comes out. Blocks are compared by type and raw source, in one test also
 * by object identity.
 */
import { expect, test } from 'vitest'
import { MarkdownBlocks } from './MarkdownBlocks'

/**
 * Uses a new reader for each call, so no earlier text can influence the result. Quoting the source
 * makes line breaks visible when a comparison fails.
 */
const shape = (text: string) =>
  new MarkdownBlocks().read(text).map((block) => `${block.type} ${JSON.stringify(block.raw)}`)

test('an answer that grows keeps its settled blocks, and ends as if it had been read at once', () => {
  const text =
    'Hi **Ana**\n\n- a\n- b\n\n\n| x | y |\n|---|---|\n| 1 | 2 |\n\n```ts\nlet a = 1\n\n*/\n```\n\n# End\ntail'
  const growing = new MarkdownBlocks()
  let before = growing.read('')
  for (let length = 1; length <= text.length; length++) {
    const blocks = growing.read(text.slice(0, length))
    // The last block is left out because more text may still change it. `toBe` asks for the same
    // object, not just an equal one.
    for (const [index, block] of before.slice(0, -1).entries()) expect(blocks[index]).toBe(block)
    before = blocks
  }
  expect(before.map(({ raw, type }) => `${type} ${JSON.stringify(raw)}`)).toEqual(shape(text))
  expect(before.map(({ type }) => type)).toEqual([
    'paragraph',
    'list',
    'table',
    'code',
    'heading',
    'paragraph',
  ])
})

test.each([
  ['we land **at el', 'we land **at el**'],
  ['we land **at eleven*', 'we land **at eleven**'],
  ['we land **at eleven** and', 'we land **at eleven** and'],
  ['a *pastel de', 'a *pastel de*'],
  ['call `groupB', 'call `groupB`'],
  ['see [the map](https://exa', 'see the map'],
  ['2 * 3 and 2*3', '2 * 3 and 2*3'],
  ['| a | b |', '| a | b |\n|-|-|'],
  ['| a | b |\n|--', '| a | b |\n|-|-|'],
])('half a text, %j, reads as %j', (text, expected) => {
  expect(
    new MarkdownBlocks()
      .read(text)
      .map(({ raw }) => raw)
      .join(''),
  ).toBe(expected)
})

// What counts is that nothing is thrown and one block comes back.
test('a text made to choke on is shown as it is', () => {
  expect(shape('>'.repeat(5000))).toHaveLength(1)
})
