import { expect, test } from 'vitest'
import { paginateMembers } from './CallMembers'
import { Member } from './Member'
import { Subtitles } from './Subtitles'

const [ana, ben] = [new Member(1001), new Member(1002)]

/** Who says what, with a full stop where the sentence is over. */
function showSubtitles(words: [Member, string][], memberCount = 3) {
  const subtitles = new Subtitles()
  for (const [speaker, text] of words) {
    subtitles.updateLine(speaker, { text, isFinal: text.endsWith('.') }, memberCount)
  }
  return { lines: subtitles.lines.map(({ content }) => content), current: subtitles.latestLine?.content }
}

test('each speaker rewrites one line until the sentence is over', () => {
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

test.each([
  [3, ['2.', '3.', '4.', '5.', '6.']],
  [8, ['1.', '2.', '3.', '4.', '5.', '6.']],
])('with %i members it remembers the last lines', (memberCount, lines) => {
  const words = ['1.', '2.', '3.', '4.', '5.', '6.'].map((text): [Member, string] => [ana, text])
  expect(showSubtitles(words, memberCount).lines).toEqual(lines)
})

test('no line goes while somebody reads the earlier ones', () => {
  const subtitles = new Subtitles()
  const say = (text: string) => subtitles.updateLine(ana, { text, isFinal: true }, 2)
  subtitles.isScrolledBack = true
  for (const text of ['1', '2', '3', '4', '5', '6', '7']) say(text)
  expect(subtitles.lines).toHaveLength(7)
  subtitles.isScrolledBack = false
  say('8')
  expect(subtitles.lines.map(({ content }) => content)).toEqual(['4', '5', '6', '7', '8'])
})

test('fewer members stand on a page while the subtitles need the room', () => {
  const members = Array.from({ length: 13 }, (_, index) => new Member(index))
  const sizes = (isShort: boolean) => paginateMembers(members, isShort).map((page) => page.length)
  expect([sizes(false), sizes(true), paginateMembers([], true)]).toEqual([[12, 1], [9, 4], []])
})
