/** Returns the text that an edit has inserted, or an empty string if the text didn't get longer. */
export function insertedText(previous: string, next: string): string {
  if (next.length <= previous.length) return ''
  let start = 0
  while (start < previous.length && previous[start] === next[start]) start++
  let end = 0
  while (end < previous.length - start && previous.at(-1 - end) === next.at(-1 - end)) end++
  return next.slice(start, next.length - end)
}
