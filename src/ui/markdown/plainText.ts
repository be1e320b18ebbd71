/*
 * Lexes the Markdown with its link targets and reduces the tokens to a string. Block functions
 * decide on line breaks, markers and indents, and hand their contents to the inline functions,
 * which drop the formatting and keep the words. Quotes and list items go back through the block
 * functions, so nesting needs no special case.
 */
import type { MarkedToken, Token, Tokens } from 'marked'
import { withCharacters } from '../../core/format/withCharacters'
import { AnswerLexer, linkTargets } from './AnswerLexer'

/** A Markdown text as people read it, for where they take it along: without marks, but in its lines. */
export const plainText = (markdown: string): string =>
  blocks(new AnswerLexer(linkTargets(markdown)).lex(markdown)).join('\n\n')

/**
 * Rules, definitions and blank lines give an empty string and are removed here, so they add no
 * separators.
 */
const blocks = (tokens: readonly Token[]): string[] =>
  tokens.map((token) => blockText(token as MarkedToken)).filter((text) => text.trim() !== '')

function blockText(token: MarkedToken): string {
  switch (token.type) {
    case 'list':
      return listText(token)
    case 'blockquote':
      return blocks(token.tokens).join('\n\n')
    case 'table':
      // The header is treated as just another row. Tabs keep the columns apart without any drawn
      // borders.
      return [token.header, ...token.rows]
        .map((cells) => cells.map(({ tokens }) => words(tokens)).join('\t'))
        .join('\n')
    case 'code':
      return token.text
    case 'space':
    case 'hr':
    case 'def':
      return ''
    default:
      return wordsOf(token)
  }
}

const listText = ({ items, ordered, start }: Tokens.List) =>
  items
    .map(({ tokens }, index) => {
      const sign = ordered ? `${Number(start) + index}.` : '•'
      // Blocks within an item are joined by a single line break, and each further line moves in by
      // three spaces to stay under its item.
      return `${sign} ${blocks(tokens).join('\n').replaceAll('\n', '\n   ')}`
    })
    .join('\n')

const words = (tokens: readonly Token[]) => tokens.map((token) => wordsOf(token as MarkedToken)).join('')

function wordsOf(token: MarkedToken): string {
  // Must come before the last line, which would otherwise print the box's source.
  if (token.type === 'checkbox') return ''
  if (token.type === 'br') return '\n'
  if (token.type === 'link') return linkText(token)
  if ('tokens' in token && token.tokens) return words(token.tokens)
  if (token.type === 'text') return withCharacters(token.text)
  // Code ends up here and keeps its characters as written, without the conversion that plain text
  // gets.
  return 'text' in token ? token.text : token.raw
}

/** Where it leads is lost otherwise. */
function linkText({ href, tokens }: Tokens.Link): string {
  const text = words(tokens)
  const target = withCharacters(href)
  return [text, `https://${text}`, `mailto:${text}`].includes(target) ? text : `${text} (${target})`
}
