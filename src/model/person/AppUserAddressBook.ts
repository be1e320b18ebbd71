import type { PhoneContact } from '../../platform/contacts/PhoneContacts'
import { indexLetter } from '../../platform/pinyin/indexLetter'
import type { Pinyin } from '../../platform/pinyin/Pinyin'

/** A contact from the phone's address book, for the invitation lists. */
export interface AppUserAddressBook {
  identifier: string
  name: string
  /** A to Z, or "#". */
  firstLetter: string
  phone: string
  email: string
}

export const AppUserAddressBook = {
  /** Without `pinyin`, Chinese names are listed under "#". */
  fromContact(contact: PhoneContact, pinyin?: Pinyin): AppUserAddressBook {
    const { identifier = '', displayName, givenName, familyName, phones, emails } = contact
    const name = (displayName ?? givenName ?? familyName ?? '').trim()
    const firstLetter = indexLetter(name, pinyin)
    return { identifier, name, firstLetter, phone: firstNonEmpty(phones), email: firstNonEmpty(emails) }
  },
}

const firstNonEmpty = (entries: readonly string[]) =>
  entries.map((entry) => entry.replace(/\s/g, '')).find((entry) => entry !== '') ?? ''
