/*
 * Sorts contacts into groups by the first letter of their names and puts both the groups and the
 * names in order.
 */
import type { GroupUserBean } from '../../../groups/model/GroupUserBean'
import type { Pinyin } from '../../../platform/pinyin/Pinyin'

export interface GroupedContactInfo {
  /** From "A" to "Z"; "#" for all others. */
  letter: string
  contacts: readonly GroupUserBean[]
}

export function groupContacts(
  contacts: readonly GroupUserBean[],
  pinyin: Pinyin | undefined,
): GroupedContactInfo[] {
  const groups = new Map<string, GroupUserBean[]>()
  for (const contact of contacts) {
    const letter = firstLetter(contact.username ?? '', pinyin)
    groups.set(letter, [...(groups.get(letter) ?? []), contact])
  }
  // `#` has a lower character code than `A`, so its group comes before the letters.
  return [...groups]
    .sort(([a], [b]) => compare(a, b))
    .map(([letter, contacts]) => ({
      letter,
      contacts: contacts.sort((a, b) => compare(a.username ?? '', b.username ?? '')),
    }))
}

function firstLetter(name: string, pinyin: Pinyin | undefined): string {
  // Destructuring takes a whole code point, so an emoji isn't cut in half. An empty name gives '',
  // which ends up under `#`.
  const [first = ''] = name
  const letter = (pinyin?.initials(first) ?? first).toUpperCase()
  return /^[A-Z]$/.test(letter) ? letter : '#'
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
