import { matchEmphasisMarks } from './matchEmphasisMarks'

/**
 * The last block of a text that is still being written, as it will be meant: what is half said in bold is
 * bold already, a picture and the target of a link keep out of sight until they are one, and a table is one
 * from its first line on.
 */
export function completePartialMarkdown(block: string): string {
  const isWithinCode = block.split('```').length % 2 === 0
  if (isWithinCode) return block
  // "| Name", but not "|x| < 3"
  const [, columns] = /^\|(?=[ \t]|.*\|\s*$)(.+?)\|?\s*$/.exec(block) ?? []
  if (columns) return `|${columns}|\n|${columns.replace(/[^|]+/g, '-')}|`
  const text = block
    .replace(/(^|\n) {0,3}\[[^\]\n]+\]:[ \t]*\S*(?:[ \t]+".*)?$/, '')
    .replace(/!\[[^[\]]*(?:\](?:\([^)]*)?)?$/, '')
    .replace(partialLinkTarget, linkText)
    // Not "list[0"
    .replace(/(?<![\w\]])\[((?:[^[\]]|\[[^[\]]*\])*)(?:\](?:\[[^\]]*)?)?$/, linkText)
    .replace(/(?<!\\)\\(?=\s*$)/, '')
  return closeOpenMarks(text)
}

/** "[the map](https://exa", "[the map](https://example.com/a_(b) "On" */
const partialLinkTarget =
  /\[((?:[^[\]]|\[[^[\]]*\])+)\]\((?:[^[()\s]|\([^[()\s]*(?:\)|$))*(?:\s+(?:"[^"]*"?)?)?$/

/** The number of a source keeps its brackets, and a box is none of a link. */
const linkText = (whole: string, words: string) =>
  /^(?:\^\d*|\d+|[ x])$/i.test(words) ? whole.replace(/\(.*$/s, '') : words

/** Nothing is in bold from one of these to the next: items of a list, rows of a table, paragraphs. */
const blockBoundary = /\n(?=[ \t>]*(?:\n|\||(?:[-*+]|\d+[.)])[ \t]))/

function closeOpenMarks(text: string): string {
  const words = text.trimEnd()
  const line = words.split(blockBoundary).at(-1)!
  const start = words.length - line.length + (/^\s*\|/.test(line) ? line.lastIndexOf('|') : 0)
  let shown = words
  // Of two that are the same, the first means itself.
  const missing = new Set<string>()
  for (const { mark, start: place } of matchEmphasisMarks(words.slice(start), true).waiting.reverse()) {
    // Of what it will mark, nothing has come yet.
    if (start + place + mark.length === shown.length) shown = shown.slice(0, start + place).trimEnd()
    else missing.add(mark)
  }
  return shown + [...missing].join('') + text.slice(words.length)
}

/** It may yet turn out to be an item, a heading, a row, the end of code, or to say where a link leads. */
const partialLine = /\n(?:[-+*=#>|:`~_![ \t]+|[ \t>]*(\d{1,2}[.)]?|\[\^?\d*\]?)[ \t]*)$/
const numberedItem = /^[ \t>]*\d{1,2}[.)][ \t]+\S/m

export const trimPartialLine = (text: string): string =>
  // Where nothing is numbered, "42" may be the whole answer.
  text.replace(partialLine, (line, sign = '') => (/^\d/.test(sign) && !numberedItem.test(text) ? line : ''))
