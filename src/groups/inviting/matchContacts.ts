import { isSamePhoneNumber, normalizePhoneNumber } from '../../core/format/phoneNumber'
import type { AppUserAddressBook } from '../../model/person/AppUserAddressBook'
import type { SearchUserBean } from '../../model/person/SearchUserBean'

/** Whom the back end knows, under the names that they have in the user's phone book. */
export function matchContacts(
  contacts: readonly Pick<AppUserAddressBook, 'name' | 'phone' | 'email'>[],
  people: readonly SearchUserBean[],
): SearchUserBean[] {
  const matched = new Map<string, SearchUserBean>()
  // Everybody is compared with the whole phone book: each number is cleaned only once.
  const book = contacts.map((contact) => ({ ...contact, digits: normalizePhoneNumber(contact.phone) }))
  for (const person of people) {
    const { user_id: id, user_name, user_phone: phone, registration_credential: credential } = person
    if (!id) continue
    const digits = normalizePhoneNumber(phone)
    const contact = book.find(
      (contact) =>
        isSamePhoneNumber(contact.digits, digits) ||
        (person.auth_type === 'email' && isSameEmail(contact.email, credential)),
    )
    matched.set(id, { ...person, isLocal: contact !== undefined, appUserName: contact?.name || user_name })
  }
  return [...matched.values()]
}

const isSameEmail = (one: string, other = '') => one !== '' && one.toLowerCase() === other.toLowerCase()
