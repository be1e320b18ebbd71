import type { Pinyin } from './Pinyin'

/** Under which letter of an index a name stands: "A" to "Z", or "#". Chinese ones need `pinyin` for theirs. */
export function indexLetter(name: string, pinyin: Pinyin | undefined): string {
  const [first = ''] = name
  const letter = (pinyin?.initials(first) ?? first).toUpperCase()
  return /^[A-Z]$/.test(letter) ? letter : '#'
}
