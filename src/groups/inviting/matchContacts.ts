import type { AppUserAddressBook } from '../../model/person/AppUserAddressBook'
import type { SearchUserBean } from '../../model/person/SearchUserBean'

/**
 * Whom the back end knows, under the names that they have in the user's phone book. It may know the same number with
 * its country in front.
 */
export function matchContacts(
  contacts: readonly Pick<AppUserAddressBook, 'name' | 'phone' | 'email'>[],
  people: readonly SearchUserBean[],
): SearchUserBean[] {
  const matched = new Map<string, SearchUserBean>()
  // Everybody is compared with the whole phone book: each number is cleaned only once.
  const book = contacts.map((contact) => ({ ...contact, digits: digitsOf(contact.phone) }))
  for (const person of people) {
    const { user_id: id, user_name, user_phone: phone, registration_credential: credential } = person
    if (!id) continue
    const digits = digitsOf(phone)
    const contact = book.find(
      (contact) =>
        isSameNumber(contact.digits, digits) ||
        (person.auth_type === 'email' && isSameAddress(contact.email, credential)),
    )
    matched.set(id, { ...person, isLocal: contact !== undefined, appUserName: contact?.name || user_name })
  }
  return [...matched.values()]
}

const digitsOf = (phone = '') => phone.replace(/\D/g, '')

const isSameNumber = (one: string, other: string) =>
  one !== '' && other !== '' && (one.endsWith(other) || other.endsWith(one))

const isSameAddress = (one: string, other = '') => one !== '' && one.toLowerCase() === other.toLowerCase()
