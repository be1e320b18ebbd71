/** What an edit has put into a text that it made longer, be it typed or pasted; otherwise empty. */
export function insertedText(previous: string, next: string): string {
  if (next.length <= previous.length) return ''
  let start = 0
  while (start < previous.length && previous[start] === next[start]) start++
  let end = 0
  while (end < previous.length - start && previous.at(-1 - end) === next.at(-1 - end)) end++
  return next.slice(start, next.length - end)
}
