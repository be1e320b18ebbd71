/*
 * Flattens marked's token tree into a string on two levels: block functions call each other for
 * lists and quotes, and inline functions join their pieces without a separator. Link references
 * are gathered from the whole text before lexing, since a link may stand above its definition.
 */
import type { MarkedToken, Token, Tokens } from 'marked'
import { decodeHtmlEntities } from '../../core/format/decodeHtmlEntities'
import { AnswerLexer, parseLinkReferences } from './AnswerLexer'

/** Converts Markdown to readable plain text with the same line breaks, for copying and sharing. */
export const markdownToPlainText = (markdown: string): string =>
  blockTexts(new AnswerLexer(parseLinkReferences(markdown)).lex(markdown)).join('\n\n')

/**
 * Empty blocks must go before the caller joins the rest, or each would leave an extra separator.
 */
const blockTexts = (tokens: readonly Token[]): string[] =>
  tokens.map((token) => blockText(token as MarkedToken)).filter((text) => text.trim() !== '')

function blockText(token: MarkedToken): string {
  switch (token.type) {
    case 'list':
      return listText(token)
    case 'blockquote':
      return blockTexts(token.tokens).join('\n\n')
    case 'table':
      return [token.header, ...token.rows]
        .map((cells) => cells.map(({ tokens }) => inlineText(tokens)).join('\t'))
        .join('\n')
    case 'code':
      return token.text
    case 'space':
    case 'hr':
    case 'def':
      return ''
    default:
      return tokenText(token)
  }
}

const listText = ({ items, ordered, start }: Tokens.List) =>
  items
    .map(({ tokens }, index) => {
      // Counts on from the first number: a list that starts at 3 has 4 as its second marker,
      // whatever the source says there.
      const marker = ordered ? `${Number(start) + index}.` : '•'
      // Lines after the first are indented by three spaces, once per level, so a list two levels
      // down ends up with six.
      return `${marker} ${blockTexts(tokens).join('\n').replaceAll('\n', '\n   ')}`
    })
    .join('\n')

const inlineText = (tokens: readonly Token[]) =>
  tokens.map((token) => tokenText(token as MarkedToken)).join('')

function tokenText(token: MarkedToken): string {
  if (token.type === 'checkbox') return ''
  if (token.type === 'br') return '\n'
  if (token.type === 'link') return linkText(token)
  // Children come first, because the token's own text may still contain the marks of nested
  // formatting.
  if ('tokens' in token && token.tokens) return inlineText(token.tokens)
  if (token.type === 'text') return decodeHtmlEntities(token.text)
  return 'text' in token ? token.text : token.raw
}

/** Adds the URL, unless the link's text already shows it. */
function linkText({ href, tokens }: Tokens.Link): string {
  const text = inlineText(tokens)
  const url = decodeHtmlEntities(href)
  return [text, `https://${text}`, `mailto:${text}`].includes(url) ? text : `${text} (${url})`
}
