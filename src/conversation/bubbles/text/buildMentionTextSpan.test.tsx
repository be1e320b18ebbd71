/*
 * Renders messages to static HTML and checks which words are highlighted as mentions and that the
 * text around them survives unchanged.
 */
import { renderToStaticMarkup } from 'react-dom/server'
import { expect, test } from 'vitest'
import { buildMentionTextSpan } from './buildMentionTextSpan'

const bob = { username: 'Bob', user_remark: 'Bobby the Great' }

test.each([
  ['hi @Bob and @Ann', [bob], '@Bob'],
  ['@Bobby, look', [bob], '@Bobby,'],
  ['me@Bob.example', [bob], '@Bob.example'],
  ['@Ann Lee, @Ann and @Bob Ray', [{ username: 'Ann' }, { username: 'Ann Lee' }], '@Ann Lee, @Ann'],
  ['@A. (Al) Hill hi', [{ usernick: 'A. (Al) Hill' }], '@A. (Al) Hill'],
  ['ねえ@Bob猫を描いて、＠さくらさんも', [bob, { username: 'さくら' }], '@Bob ＠さくら'],
  ['@ Bob @@Bob @', [bob], '@Bob'],
  ['@anybody @else', [{ username: '' }], '@anybody @else'],
  ['@Tom @Acme, hi', [{ username: 'Tom @Acme', usernick: '' }], '@Tom @Acme,'],
  ['@Bob', [], ''],
  ['<b>@Bob</b>', [bob], '@Bob&lt;/b&gt;'],
])('"%s" highlights $2', (text, users, expected) => {
  const html = renderToStaticMarkup(buildMentionTextSpan(text, users, 16))
  // Only mentions have a style that starts with a color. The outer span starts with its font size.
  const mentions = [...html.matchAll(/<span style="color[^>]*>(.*?)<\/span>/g)].map(([, word]) => word)
  expect(mentions.join(' ')).toBe(expected)
  // Without the spans, the escaped input must remain, so no character is lost or doubled between
  // the parts.
  expect(html.replace(/<\/?span.*?>/g, '')).toBe(text.replaceAll('<', '&lt;').replaceAll('>', '&gt;'))
})

test('renders a message with an extremely long name, as only an attacker would send', () => {
  const username = '猫'.repeat(50_000)
  expect(renderToStaticMarkup(buildMentionTextSpan(`@${username}`, [{ username }], 16))).toContain(username)
})
