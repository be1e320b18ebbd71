import { pairedMarks } from './pairedMarks'
import { withCharacters } from './withCharacters'

/** More than fits where nothing can be laid out. */
const longest = 1000

/** The words of a Markdown text, for a line or two that have no room for more. */
export function withoutMarks(text: string): string {
  const words = text
    .slice(0, longest)
    .replace(/(^[ \t]*\|.*\n?)+/gm, cellsOf)
    .replace(/^[ \t]*(```.*|[|:\- ]+)$/gm, '')
    // Nothing is stressed from one item to the next.
    .replace(/^[ \t]*((#{1,6}|>|[-*+]( \[[ x]\])?)\s+|(?=\d+[.)]\s))/gm, '\n')
    .replace(/!?\[([^\]]*)\]\((?:[^()]|\([^()]*\))*\)/g, '$1')
    .split(/\n\s*\n/)
    .map((part) => withoutPairs(part).replace(/\\([!-/:-@[-`{-~])/g, '$1'))
    .join(' ')
  return withCharacters(words).replace(/\s+/g, ' ').trim()
}

/** Of a table, row after row; nothing is stressed from one to the next. */
function cellsOf(table: string): string {
  const cells = table.split('|').map((cell) => cell.trim())
  return `${cells.filter((cell) => /[^:-]/.test(cell)).join('\n\n· ')}\n`
}

function withoutPairs(text: string): string {
  const signs = text.split('')
  for (const { mark, start, end } of pairedMarks(text).pairs) {
    signs.fill('', start, start + mark.length).fill('', end, end + mark.length)
  }
  return signs.join('')
}
