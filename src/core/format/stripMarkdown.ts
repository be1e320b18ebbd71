import { completePartialMarkdown, trimPartialLine } from './completePartialMarkdown'
import { decodeHtmlEntities } from './decodeHtmlEntities'
import { matchEmphasisMarks } from './matchEmphasisMarks'

/** More than fits where nothing can be laid out. */
const maxLength = 1000

/** Its first line, the one that makes it a table, and its rows. */
const tablePattern = /^[ \t]*\|.*\n[ \t]*\|[ :|-]*-[ :|-]*$(\n[ \t]*\|.*)*/gm

/** The signs of a heading, a quote and an item. */
const blockPrefix = /^[ \t]*((#{1,6}|>|[-*+]( \[[ x]\])?)\s+|(?=\d+[.)]\s))/gm

/** "[1]: https://…", where "[1]" leads. */
const linkDefinition = /^[ \t]*(\[[^\]\n]+\]):[ \t]*(?:https?:|mailto:|tel:|\/).*$/gm

const linkPattern = new RegExp(
  [
    // "[a link](https://…)", and pictures
    '!?\\[((?:[^[\\]]|\\[[^[\\]]*\\])*)\\]\\((?:[^()]|\\([^()]*\\))*\\)',
    // "[a link][1]", but not "list[0][1]"
    '(?<![\\w\\]])\\[([^[\\]]*[^[\\]\\d][^[\\]]*)\\]\\[[^[\\]]+\\]',
  ].join('|'),
  'g',
)

/** Blocks of it may be cut off at the end. */
const codeBlockPattern = /^[ \t]*(```)[^`\n]*$(.*?)(?:^[ \t]*\1|(?!.))/gms
const inlineCodePattern = /(?<!`)(`+)(?!`)(.*?[^`])\1(?!`)/gs

/** The words of a Markdown text, for a line or two that have no room for more. */
export function stripMarkdown(text: string, isGrowing = false): string {
  const shown = text.slice(0, maxLength)
  const words = (isGrowing ? completePartialMarkdown(trimPartialLine(shown)) : shown)
    .replace(codeBlockPattern, escapeCode)
    .replace(tablePattern, tableToText)
    .replace(/^[|:\- \t]+$/gm, '')
    .replace(blockPrefix, '\n')
    .replace(linkDefinition, (line, label: string, place: number, whole: string) =>
      whole.indexOf(label) < place ? '' : line,
    )
    .split(/\n\s*\n/)
    .map((part) => stripEmphasis(stripLinks(part.replace(inlineCodePattern, escapeCode))))
    .join(' ')
    .replace(/\\([!-/:-@[-`{-~])/g, '$1')
  return decodeHtmlEntities(words).replace(/\s+/g, ' ').trim()
}

/** In code, no sign is a mark. */
const escapeCode = (_: string, _ticks: string, code: string) => code.replace(/[!-/:-@[-`{-~]/g, '\\$&')

/** Of a table, row after row; nothing is stressed from one to the next. */
function tableToText(table: string): string {
  const cells = table.split('|').map((cell) => cell.trim())
  return `${cells.filter((cell) => /[^:-]/.test(cell)).join('\n\n· ')}\n`
}

function stripLinks(text: string): string {
  return text.replace(linkPattern, (_, label?: string, name?: string) =>
    // The number of a source melted into the figure before it.
    label && /^\d{1,3}$/.test(label) ? `[${label}]` : stripLinks(label ?? name ?? ''),
  )
}

function stripEmphasis(text: string): string {
  const signs = text.split('')
  for (const { mark, start, end } of matchEmphasisMarks(text).pairs) {
    signs.fill('', start, start + mark.length).fill('', end, end + mark.length)
  }
  return signs.join('')
}
