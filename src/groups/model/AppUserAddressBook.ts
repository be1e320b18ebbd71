/** Somebody in the phone's address book. */
export interface PhoneContact {
  identifier?: string
  displayName?: string
  givenName?: string
  familyName?: string
  phones: readonly string[]
  emails: readonly string[]
}

/** The same as the invitation lists need it. */
export interface AppUserAddressBook {
  identifier: string
  name: string
  /** A to Z, or "#". */
  firstLetter: string
  phone: string
  email: string
}

export const AppUserAddressBook = {
  fromContact({
    identifier = '',
    displayName,
    givenName,
    familyName,
    phones,
    emails,
  }: PhoneContact): AppUserAddressBook {
    const name = (displayName ?? givenName ?? familyName ?? '').trim()
    return { identifier, name, firstLetter: letterOf(name), phone: firstOf(phones), email: firstOf(emails) }
  },
}

const firstOf = (entries: readonly string[]) =>
  entries.map((entry) => entry.replace(/\s/g, '')).find((entry) => entry !== '') ?? ''

const letters = 'ABCDEFGHJKLMNOPQRSTWXYZ'
/** For each of the letters, the first character whose sound begins with it. */
const firstCharacters = [...'阿八嚓哒妸发旮哈讥咔垃妈拏噢妑七呥仨它穵夕丫帀']
const bySound = new Intl.Collator('zh')

/** A Chinese name goes under the letter with which it is spelled in Latin script. */
function letterOf(name: string): string {
  const [first = ''] = name.toUpperCase()
  if (/^[A-Z]$/.test(first)) return first
  if (!/^\p{Script=Han}$/u.test(first)) return '#'
  const next = firstCharacters.findIndex((character) => bySound.compare(first, character) < 0)
  return letters[next < 0 ? letters.length - 1 : next - 1] ?? '#'
}
