/** Scripts without spaces between words. */
const unspacedScripts = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u

/** Joins two texts, with a space in between if their language uses spaces. */
export function joinSpokenText(before: string, after: string): string {
  const next = after.trim()
  return before + (next && separatorBetween(before, next)) + next
}

export function separatorBetween(before: string, after: string): string {
  const last = before.at(-1) ?? ' '
  const first = after[0] ?? ' '
  const isJoined = /\s/.test(last) || /[\s\p{P}]/u.test(first) || unspacedScripts.test(last + first)
  return isJoined ? '' : ' '
}
