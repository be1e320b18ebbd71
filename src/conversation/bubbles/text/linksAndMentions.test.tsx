// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { Markdown } from '../../../ui/markdown/Markdown'
import { markdownToPlainText } from '../../../ui/markdown/markdownToPlainText'
import { AutoLinkedText } from '../../../ui/widgets/text/AutoLinkedText'
import { findAllMentionPositions } from '../../composer/field/mentionPositions'

/**
 * The name doubles as the id, so the expected mentions are readable. "alex" and "Alex", like "ゆき"
 * and "ユキ", must be told apart.
 */
const users = ['Ben', 'Anna', 'alex', 'Alex', 'Zorvi', 'ゆき', 'ユキ'].map((name) => ({ id: name, name }))

/**
 * The `href` property is the resolved URL, not the text as typed: a bare host gets a trailing
 * slash, and "東京" becomes "%E6%9D%B1%E4%BA%AC".
 */
const linksIn = (element: HTMLElement) => [...element.querySelectorAll('a')].map(({ href }) => href).join(' ')

// Each text goes through the Markdown view, the plain-text conversion, the link detection for
// members' messages and the mention search of the composer. Formatted parts are joined with "|",
// links and mentions with spaces, and an empty string means that nothing may be found. A link has
// to end where the sentence goes on, so "docs看看" ends after "docs", but "/東京/地図" stays whole.
test.each([
  // Markdown in answers
  ['10~15만원 20~30만원', '', '', ''],
  ['**注意：**请在~~周五~~周六来', '注意：|周五', '', ''],
  ['**서울(Seoul)**은 **`npm`**을 **50%**의', '서울(Seoul)|npm|50%', '', ''],
  ['これは**「大事」**です。「はい」', '「大事」', '', ''],
  ['**时间：**10点，App**“设置”**里，*.jpg、*.png', '时间：|“设置”', '', ''],
  ['**คำเตือน:**โปรดรอ', 'คำเตือน:', '', ''],
  // Links in answers and other messages
  ['见https://example.com。好的', '', 'https://example.com/', ''],
  [
    '（www.example.com）https://example.com/wiki/東京「地図」',
    '',
    'https://www.example.com/ https://example.com/wiki/%E6%9D%B1%E4%BA%AC',
    '',
  ],
  [
    'https://example.com에서, https://bücher.example!',
    '',
    'https://example.com/ https://xn--bcher-kva.example/',
    '',
  ],
  [
    '«https://example.com» (https://example.com/a_(b))을, https://example.com/docs看看👍',
    '',
    'https://example.com/ https://example.com/a_(b) https://example.com/docs',
    '',
  ],
  ['https://example.com,好的 https://example.com/a👍', '', 'https://example.com/ https://example.com/a', ''],
  ['https://example.com/a، https://example.com/b؟', '', 'https://example.com/a https://example.com/b', ''],
  [
    'https://example.com/을 https://example.com/をご覧 https://example.com/東京/地図',
    '',
    'https://example.com/ https://example.com/ https://example.com/%E6%9D%B1%E4%BA%AC/%E5%9C%B0%E5%9B%B3',
    '',
  ],
  [
    'https://example.com/a(URL 참조) ‚https://example.com/b‘ ‘https://example.com/wiki/서울’은',
    '',
    'https://example.com/a https://example.com/b https://example.com/wiki/%EC%84%9C%EC%9A%B8',
    '',
  ],
  [
    'https://example.com/می‌خواهم',
    '',
    'https://example.com/%D9%85%DB%8C%E2%80%8C%D8%AE%D9%88%D8%A7%D9%87%D9%85',
    '',
  ],
  [
    'https://example.com/a/보고서(v1.2).pdf https://example.com/海・山-A-B/dp/1',
    '',
    `https://example.com/a/${encodeURI('보고서')}(v1.2).pdf https://example.com/${encodeURI('海・山')}-A-B/dp/1`,
    '',
  ],
  [
    'https://example.com/docs을/를 https://example.com/看看https://example.com/b或,www.example.com https://example.com/7这款iPhone/iPad都行',
    '',
    'https://example.com/docs https://example.com/ https://example.com/b https://www.example.com/ https://example.com/7',
    '',
  ],
  [
    'https://example.com/a締切12/25(金) https://example.com/b支持iOS/Android。 https://example.com/c期間12/25-1/3',
    '',
    'https://example.com/a https://example.com/b https://example.com/c',
    '',
  ],
  // Mentions
  ['https://threads.example/@ben, @Anna', '', 'https://threads.example/@ben', 'Anna'],
  ['npm i @ben/tools, medium.com/@zorvi', '', '', ''],
  ['@Ben/@Anna, 见https://example.com，@Zorvi', '', 'https://example.com/', 'Ben Anna Zorvi'],
  ['@Anna/Ben w/@Ben @Zorvi/draw', '', '', 'Anna Ben Zorvi'],
  ['@Alex und @alex, @ユキと@ゆき', '', '', 'Alex alex ユキ ゆき'],
])('"%s" has the formatted parts $1, links $2 and mentions $3', (text, formattedParts, links, mentioned) => {
  // The parts come in document order. Code isn't selected by itself, so "npm" is listed only
  // because it is also bold.
  const answer = render(<Markdown text={text} />).container
  expect([...answer.querySelectorAll('strong, em, del')].map((mark) => mark.textContent).join('|')).toBe(
    formattedParts,
  )
  // Removes only double asterisks, double tildes and backticks. Single ones are ordinary text and
  // must survive, as in "*.jpg" and "10~15만원".
  const plainText = text.replace(/\*\*|~~|`/g, '')
  expect([answer.textContent, markdownToPlainText(text)]).toEqual([plainText, plainText])

  // The child function returns the words as they are, so links are the only thing added. Markdown
  // markers stay visible here, hence the comparison with `text` and not with `plainText`.
  const message = render(<AutoLinkedText text={text}>{(words) => words}</AutoLinkedText>).container
  expect(message.textContent).toBe(text)
  // One expected value serves both views, so a change to link detection in one of them has to hold
  // in the other.
  expect([linksIn(answer), linksIn(message)]).toEqual([links, links])

  const positions = findAllMentionPositions(text, { picked: [], users })
  expect(positions.map(({ mention }) => mention.id).join(' ')).toBe(mentioned)
})
