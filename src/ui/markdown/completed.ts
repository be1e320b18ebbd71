import { pairedMarks } from '../../core/format/pairedMarks'

/**
 * The last block of a text that is still being written, as it will be meant: what is half said in bold is
 * bold already, a picture and the target of a link keep out of sight until they are one, and a table is one
 * from its first line on.
 */
export function completed(block: string): string {
  if (block.includes('```')) return block
  const [, head, columns] = /^(\|(.+)\|)[ \t]*(?:\n[|:\- ]*)?$/.exec(block) ?? []
  if (head) return `${head}\n|${columns!.replace(/[^|]+/g, '-')}|`
  const text = block
    .replace(/(^|\n) {0,3}\[[^\]\n]+\]:[ \t]*\S*$/, '')
    .replace(/!\[[^[\]]*(?:\](?:\([^)]*)?)?$/, '')
    .replace(/\[((?:[^[\]]|\[[^[\]]*\])+)\]\([^[)\s]*(?:\s+"[^"]*"?)?$/, wordsOfLink)
    // Not "list[0"
    .replace(/(?<![\w\]])\[((?:[^[\]]|\[[^[\]]*\])*)(?:\](?:\[[^\]]*)?)?$/, wordsOfLink)
  return withAllMarks(text)
}

/** The number of a source keeps its brackets, and a box is none of a link. */
const wordsOfLink = (whole: string, words: string) =>
  /^(?:\d+|[ x])$/i.test(words) ? whole.replace(/\(.*$/s, '') : words

/** Nothing is in bold from one of these to the next: items of a list, rows of a table, paragraphs. */
const next = /\n(?=[ \t>]*(?:\n|\||(?:[-*+]|\d+[.)])[ \t]))/

function withAllMarks(text: string): string {
  const words = text.trimEnd()
  const line = words.split(next).at(-1)!
  const start = words.length - line.length + (/^\s*\|/.test(line) ? line.lastIndexOf('|') : 0)
  const { waiting } = pairedMarks(words.slice(start), true)
  // What a backslash will keep has yet to come, too.
  let shown = words.replace(/(?<!\\)\\$/, '')
  // Of two that are the same, the first means itself.
  const missing = new Set<string>()
  for (const { mark, start: place } of waiting.reverse()) {
    // Of what it will mark, nothing has come yet.
    if (start + place + mark.length === shown.length) shown = shown.slice(0, start + place).trimEnd()
    else missing.add(mark)
  }
  return shown + [...missing].join('') + text.slice(words.length)
}

/** What a line begins with may turn out to be the sign of an item, of a heading or of where a link leads. */
const begunLine = /\n(?:[-=+*#> \t]+|[ \t>]*(\d{1,2}[.)]?|\[\^?\d*\]?)[ \t]*)$/
const numberedItem = /^[ \t>]*\d{1,2}[.)][ \t]/m

export const withoutBegunLine = (text: string): string =>
  // Where nothing is numbered, "42" may be the whole answer.
  text.replace(begunLine, (line, sign = '') => (/^\d/.test(sign) && !numberedItem.test(text) ? line : ''))
