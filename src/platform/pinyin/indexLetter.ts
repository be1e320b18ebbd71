import type { Pinyin } from './Pinyin'

/** The letter under which a name is listed: "A" to "Z", or "#". Without `pinyin`, Chinese names get "#". */
export function indexLetter(name: string, pinyin: Pinyin | undefined): string {
  const [first = ''] = name
  const letter = (pinyin?.initials(first) ?? first).toUpperCase()
  return /^[A-Z]$/.test(letter) ? letter : '#'
}
