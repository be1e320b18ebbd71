/*
 * Checks how speech updates become subtitle lines, which old lines are dropped, and how many
 * members fit on a page. The helper feeds updates to a fresh `Subtitles` and returns the texts
 * that remain together with the line updated last.
 */
import { expect, test } from 'vitest'
import { paginateMembers } from './CallMembers'
import { Member } from './Member'
import { Subtitles } from './Subtitles'

const [ana, ben] = [new Member(1001), new Member(1002)]

/** Takes speakers and their texts. A full stop marks a finished sentence. */
function showSubtitles(updates: [Member, string][], memberCount = 3) {
  const subtitles = new Subtitles()
  for (const [speaker, text] of updates) {
    subtitles.updateLine(speaker, { text, isFinal: text.endsWith('.') }, memberCount)
  }
  return { lines: subtitles.lines.map(({ content }) => content), current: subtitles.latestLine?.content }
}

// Ana's "bye" opens a third line because her first one is final. Ben's line stays second, since
// lines keep the order in which they started, but it is the latest one updated.
test('updates one line per speaker until the sentence is finished', () => {
  expect(
    showSubtitles([
      [ana, 'see'],
      [ben, 'yes'],
      [ana, 'see you.'],
      [ben, 'yes, at'],
      [ana, 'bye'],
      [ben, 'yes, at eight.'],
    ]),
  ).toEqual({ lines: ['see you.', 'yes, at eight.', 'bye'], current: 'yes, at eight.' })
})

// The limit is the larger of 5 and the member count. Six lines with 3 members lose one; with 8
// members the delete count is 6 - 8 = -2, and `splice` removes nothing.
test.each([
  [3, ['2.', '3.', '4.', '5.', '6.']],
  [8, ['1.', '2.', '3.', '4.', '5.', '6.']],
])('keeps the lines $1 with %i members', (memberCount, lines) => {
  const updates = ['1.', '2.', '3.', '4.', '5.', '6.'].map((text): [Member, string] => [ana, text])
  expect(showSubtitles(updates, memberCount).lines).toEqual(lines)
})

test('removes no lines while the user is reading earlier ones', () => {
  const subtitles = new Subtitles()
  const addLine = (text: string) => subtitles.updateLine(ana, { text, isFinal: true }, 2)
  subtitles.isScrolledBack = true
  for (const text of ['1', '2', '3', '4', '5', '6', '7']) addLine(text)
  expect(subtitles.lines).toHaveLength(7)
  subtitles.isScrolledBack = false
  // Old lines are removed only when a new one starts, so this eighth line drops 8 - 5 = 3 at once.
  addLine('8')
  expect(subtitles.lines.map(({ content }) => content)).toEqual(['4', '5', '6', '7', '8'])
})

test('puts 12 members on a page, or 9 while subtitles are shown', () => {
  const members = Array.from({ length: 13 }, (_, index) => new Member(index))
  const sizes = (hasSubtitles: boolean) => paginateMembers(members, hasSubtitles).map((page) => page.length)
  expect([sizes(false), sizes(true), paginateMembers([], true)]).toEqual([[12, 1], [9, 4], []])
})
