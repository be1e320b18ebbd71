import { isSamePhoneNumber, normalizePhoneNumber } from '../../core/format/phoneNumber'
import type { AppUserAddressBook } from '../../model/person/AppUserAddressBook'
import type { SearchUserBean } from '../../model/person/SearchUserBean'

/** Gives users the names that they have in the phone book. */
export function applyPhoneBookNames(
  contacts: readonly Pick<AppUserAddressBook, 'name' | 'phone' | 'email'>[],
  users: readonly SearchUserBean[],
): SearchUserBean[] {
  const matched = new Map<string, SearchUserBean>()
  // Normalizes each number only once, because every user is compared with the whole phone book.
  const book = contacts.map((contact) => ({ ...contact, digits: normalizePhoneNumber(contact.phone) }))
  for (const user of users) {
    const { user_id: id, user_name, user_phone: phone, registration_credential: credential } = user
    if (!id) continue
    const digits = normalizePhoneNumber(phone)
    const contact = book.find(
      (contact) =>
        isSamePhoneNumber(contact.digits, digits) ||
        (user.auth_type === 'email' && isSameEmail(contact.email, credential)),
    )
    matched.set(id, { ...user, isLocal: contact !== undefined, appUserName: contact?.name || user_name })
  }
  return [...matched.values()]
}

const isSameEmail = (a: string, b = '') => a !== '' && a.toLowerCase() === b.toLowerCase()
