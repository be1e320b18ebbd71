/**
 * The last block of a text that is still being written, as it will be meant: what is half said in bold is bold
 * already, a picture keeps out of sight until it is one, and a table is one from its first line on.
 */
export function completed(block: string): string {
  if (block.includes('```')) return block
  const [, head, columns] = /^(\|(.+)\|)[ \t]*(?:\n[|:\- ]*)?$/.exec(block) ?? []
  if (head) return `${head}\n|${columns!.replace(/[^|]+/g, '-')}|`
  const text = block
    .replace(/!\[[^\]]*(?:\]\([^)]*)?$/, '')
    .replace(/\[([^\]]+)\]\([^)\s]*(?:\s+"[^"]*"?)?$/, '$1')
  return text + missingMarks(text)
}

function missingMarks(text: string): string {
  const open: string[] = []
  for (const { 0: mark, index } of text.matchAll(/\*\*?|`/g)) {
    const isAtWord = !/\w/.test(text[index - 1] ?? '') && /\S/.test(text[index + mark.length] ?? '')
    if (open.at(-1) === mark) open.pop()
    else if (isAtWord && open.at(-1) !== '`') open.push(mark)
  }
  const missing = open.reverse().join('')
  // One of two closing stars has been written.
  return missing.startsWith('**') && /\w\*$/.test(text) ? missing.slice(1) : missing
}
