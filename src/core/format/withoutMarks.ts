import { completed, withoutBegunLine } from './completed'
import { pairedMarks } from './pairedMarks'
import { withCharacters } from './withCharacters'

/** More than fits where nothing can be laid out. */
const longest = 1000

/** Its first line, the one that makes it a table, and its rows. */
const table = /^[ \t]*\|.*\n[ \t]*\|[ :|-]*-[ :|-]*$(\n[ \t]*\|.*)*/gm

/** The signs of a heading, a quote and an item. */
const beginning = /^[ \t]*((#{1,6}|>|[-*+]( \[[ x]\])?)\s+|(?=\d+[.)]\s))/gm

/** "[1]: https://…", where "[1]" leads. */
const target = /^[ \t]*(\[[^\]\n]+\]):[ \t]*(?:https?:|mailto:|tel:|\/).*$/gm

const link = new RegExp(
  [
    // "[a link](https://…)", and pictures
    '!?\\[((?:[^[\\]]|\\[[^[\\]]*\\])*)\\]\\((?:[^()]|\\([^()]*\\))*\\)',
    // "[a link][1]", but not "list[0][1]"
    '(?<![\\w\\]])\\[([^[\\]]*[^[\\]\\d][^[\\]]*)\\]\\[[^[\\]]+\\]',
  ].join('|'),
  'g',
)

/** Blocks of it may be cut off at the end. */
const codeBlock = /^[ \t]*(```)[^`\n]*$(.*?)(?:^[ \t]*\1|(?!.))/gms
const code = /(?<!`)(`+)(?!`)(.*?[^`])\1(?!`)/gs

/** The words of a Markdown text, for a line or two that have no room for more. */
export function withoutMarks(text: string, isGrowing = false): string {
  const shown = text.slice(0, longest)
  const words = (isGrowing ? completed(withoutBegunLine(shown)) : shown)
    .replace(codeBlock, escaped)
    .replace(table, cellsOf)
    .replace(/^[|:\- \t]+$/gm, '')
    .replace(beginning, '\n')
    .replace(target, (line, label: string, place: number, whole: string) =>
      whole.indexOf(label) < place ? '' : line,
    )
    .split(/\n\s*\n/)
    .map((part) => withoutPairs(withoutTargets(part.replace(code, escaped))))
    .join(' ')
    .replace(/\\([!-/:-@[-`{-~])/g, '$1')
  return withCharacters(words).replace(/\s+/g, ' ').trim()
}

/** In code, no sign is a mark. */
const escaped = (_: string, _ticks: string, code: string) => code.replace(/[!-/:-@[-`{-~]/g, '\\$&')

/** Of a table, row after row; nothing is stressed from one to the next. */
function cellsOf(table: string): string {
  const cells = table.split('|').map((cell) => cell.trim())
  return `${cells.filter((cell) => /[^:-]/.test(cell)).join('\n\n· ')}\n`
}

function withoutTargets(text: string): string {
  return text.replace(link, (_, label?: string, name?: string) =>
    // The number of a source melted into the figure before it.
    label && /^\d{1,3}$/.test(label) ? `[${label}]` : withoutTargets(label ?? name ?? ''),
  )
}

function withoutPairs(text: string): string {
  const signs = text.split('')
  for (const { mark, start, end } of pairedMarks(text).pairs) {
    signs.fill('', start, start + mark.length).fill('', end, end + mark.length)
  }
  return signs.join('')
}
