/** Scripts that put no blank between words. */
const unspaced = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u

/** One text behind the other, with a blank between them where their language has one. */
export function joinWords(before: string, after: string): string {
  const next = after.trim()
  return before + (next && blankBetween(before, next)) + next
}

export function blankBetween(before: string, after: string): string {
  const last = before.at(-1) ?? ' '
  const first = after[0] ?? ' '
  const isJoined = /\s/.test(last) || /[\s\p{P}]/u.test(first) || unspaced.test(last + first)
  return isJoined ? '' : ' '
}
