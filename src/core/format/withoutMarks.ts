import { withCharacters } from './withCharacters'
import { withoutOtherStars } from './withoutOtherStars'

/** More than fits where nothing can be laid out. */
const longest = 1000

/** Stands for a star that is no mark. */
const star = '\ue000'

/** The words of a Markdown text, for a line or two that have no room for more. */
export function withoutMarks(text: string): string {
  const lines = text
    .slice(0, longest)
    .replace(/(^[ \t]*\|.*\n?)+/gm, cellsOf)
    .replace(/^[ \t]*(```.*|[|:\- ]+)$/gm, '')
    .replace(/^[ \t]*(#{1,6}|>|[-*+]( \[[ x]\])?)\s+/gm, '')
    .replace(/!?\[([^\]]*)\]\((?:[^()]|\([^()]*\))*\)/g, '$1')
    .replace(/`(?=\S)(.*?\S)`/g, '$1')
  const words = withoutOtherStars(lines, star)
    .replace(/(\*\*|__|~~)(?=\S)(.*?\S)\1/g, '$2')
    .replace(/(?<!\w)([*_])(?![\s*])(.*?\S)\1(?!\w)/g, '$2')
    .replaceAll(star, '*')
    .replace(/\\([!-/:-@[-`{-~])/g, '$1')
  return withCharacters(words).replace(/\s+/g, ' ').trim()
}

/** Of a table, row after row. */
function cellsOf(table: string): string {
  const cells = table.split('|').map((cell) => cell.trim())
  return `${cells.filter((cell) => /[^:-]/.test(cell)).join(' · ')}\n`
}
