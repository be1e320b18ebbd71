import type { GroupUserBean } from '../../../model/person/GroupUserBean'
import { indexLetter } from '../../../platform/pinyin/indexLetter'
import type { Pinyin } from '../../../platform/pinyin/Pinyin'

export interface GroupedContactInfo {
  /** "A" to "Z", or "#" for all others. */
  letter: string
  contacts: readonly GroupUserBean[]
}

/** Groups users by the first letter of their names, in alphabetical order. */
export function groupContactsByLetter(
  contacts: readonly GroupUserBean[],
  pinyin: Pinyin | undefined,
): GroupedContactInfo[] {
  const groups = new Map<string, GroupUserBean[]>()
  for (const contact of contacts) {
    const letter = indexLetter(contact.username ?? '', pinyin)
    groups.set(letter, [...(groups.get(letter) ?? []), contact])
  }
  return [...groups]
    .sort(([a], [b]) => compare(a, b))
    .map(([letter, contacts]) => ({
      letter,
      contacts: contacts.sort((a, b) => compare(a.username ?? '', b.username ?? '')),
    }))
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
