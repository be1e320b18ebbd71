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
  for (const person of people) {
    const { user_id: id, user_name, user_phone: phone, registration_credential: credential } = person
    if (!id) continue
    const contact = contacts.find(
      (contact) =>
        isSameNumber(contact.phone, phone) ||
        (person.auth_type === 'email' && isSameAddress(contact.email, credential)),
    )
    matched.set(id, { ...person, isLocal: contact !== undefined, appUserName: contact?.name || user_name })
  }
  return [...matched.values()]
}

function isSameNumber(one: string, other = ''): boolean {
  const [a, b] = [one.replace(/\D/g, ''), other.replace(/\D/g, '')]
  return a !== '' && b !== '' && (a.endsWith(b) || b.endsWith(a))
}

const isSameAddress = (one: string, other = '') => one !== '' && one.toLowerCase() === other.toLowerCase()
