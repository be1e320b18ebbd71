import { pairedMarks } from '../../core/format/pairedMarks'

/**
 * The last block of a text that is still being written, as it will be meant: what is half said in bold is bold
 * already, a picture and the target of a link keep out of sight until they are one, and a table is one from its first line on.
 */
export function completed(block: string): string {
  if (block.includes('```')) return block
  const [, head, columns] = /^(\|(.+)\|)[ \t]*(?:\n[|:\- ]*)?$/.exec(block) ?? []
  if (head) return `${head}\n|${columns!.replace(/[^|]+/g, '-')}|`
  const text = block
    .replace(/(^|\n) {0,3}\[[^\]\n]+\]:[ \t]*\S*$/, '')
    .replace(/!\[[^[\]]*(?:\]\([^)]*)?$/, '')
    .replace(/\[([^[\]]+)\]\([^[)\s]*(?:\s+"[^"]*"?)?$/, '$1')
  return withAllMarks(text)
}

/** Nothing is in bold from one of these to the next: items of a list, rows of a table, paragraphs. */
const next = /\n(?=[ \t>]*(?:\n|\||(?:[-*+]|\d+[.)])[ \t]))/

function withAllMarks(text: string): string {
  const words = text.trimEnd()
  const line = words.split(next).at(-1)!
  const start = words.length - line.length + (/^\s*\|/.test(line) ? line.lastIndexOf('|') : 0)
  const { waiting } = pairedMarks(words.slice(start), true)
  let shown = words
  // Of two that are the same, the first means itself.
  const missing = new Set<string>()
  for (const { mark, start: place } of waiting.reverse()) {
    // Of what it will mark, nothing has come yet.
    if (start + place + mark.length === shown.length) shown = shown.slice(0, start + place).trimEnd()
    else missing.add(mark)
  }
  return shown + [...missing].join('') + text.slice(words.length)
}
