import { withoutOtherStars } from '../../core/format/withoutOtherStars'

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
  const last = withoutOtherStars(words.split(next).at(-1)!)
  const open: string[] = []
  let shown = words
  /** One of two closing stars has been written. */
  let isHalfClosed = false
  for (const { 0: marks, index } of last.matchAll(/(?<!\\)\*+|`/g)) {
    if (open.at(-1) === '`' && marks !== '`') continue
    const before = last[index - 1] ?? ' '
    const after = last.slice(index + marks.length)
    const isAfterBlank = !before.trim()
    let rest = marks
    while (!isAfterBlank && open.length > 0 && rest.startsWith(open.at(-1)!)) {
      rest = rest.slice(open.pop()!.length)
    }
    isHalfClosed = !isAfterBlank && !after && rest === '*' && open.at(-1) === '**'
    if (!rest || isHalfClosed || /\w/.test(before)) continue
    if (/^[*`]*$/.test(after)) {
      // Of what these will mark, nothing has come yet.
      shown = words.slice(0, -(rest + after).length).trimEnd()
      break
    }
    if (/^\S/.test(after)) open.push(...rest.match(/\*\*|\*|`/g)!)
  }
  const missing = open.reverse().join('')
  return shown + (isHalfClosed ? missing.slice(1) : missing) + text.slice(words.length)
}
