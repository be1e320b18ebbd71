import { withoutOtherStars } from './AnswerLexer'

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
    .replace(/!\[[^\]]*(?:\]\([^)]*)?$/, '')
    .replace(/\[([^\]]+)\]\([^)\s]*(?:\s+"[^"]*"?)?$/, '$1')
  const words = text.trimEnd()
  return words + missingMarks(words) + text.slice(words.length)
}

/** Nothing is in bold from one of these to the next: items of a list, rows of a table, paragraphs. */
const next = /\n(?=[ \t>]*(?:\n|\||(?:[-*+]|\d+[.)])[ \t]))/

function missingMarks(words: string): string {
  const text = withoutOtherStars(words.split(next).at(-1)!)
  const open: string[] = []
  /** One of two closing stars has been written. */
  let isHalfClosed = false
  for (const { 0: marks, index } of text.matchAll(/(?<!\\)\*+|`/g)) {
    if (open.at(-1) === '`' && marks !== '`') continue
    const end = index + marks.length
    let rest = marks
    while (open.length > 0 && rest.startsWith(open.at(-1)!)) rest = rest.slice(open.pop()!.length)
    isHalfClosed = rest === '*' && open.at(-1) === '**' && end === text.length
    const isAtWord = !/\w/.test(text[index - 1] ?? '') && /\S/.test(text[end] ?? '')
    if (isAtWord) open.push(...(rest.match(/\*\*|\*|`/g) ?? []))
  }
  const missing = open.reverse().join('')
  return isHalfClosed ? missing.slice(1) : missing
}
