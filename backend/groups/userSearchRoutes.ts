import { normalizeForSearch } from '../../src/core/format/normalizeForSearch'
import { matchPhoneContacts, searchUsers } from '../../src/model/person/peopleCalls'
import type { SearchUserBean } from '../../src/model/person/SearchUserBean'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { type Group, isMember } from './Groups'
import { hiddenCredential } from './hiddenCredential'

const maxResults = 50

/** What the seeker knows of somebody already: the rest is not told. */
interface KnownContact {
  phone: boolean
  email?: boolean
  /** Whether they are in it. */
  group?: Group | undefined
}

/** Finding people: by the numbers in somebody's phone book, or by what they are called. */
export function userSearchRoutes(backend: Backend): void {
  const { accounts, groups, relationships } = backend

  const found = (account: Account, seeker: Account, known: KnownContact): SearchUserBean => ({
    user_id: account.id,
    user_name: account.username,
    avatar_url: account.avatarUrl,
    user_phone: (known.phone && account.phone) || '',
    registration_credential: known.email ? account.email : hiddenCredential(account),
    show_registration_credential: maskEmail(account.email),
    auth_type: 'email',
    last_login: '',
    is_member: known.group !== undefined && isMember(known.group, account.id),
    un_create: false,
    is_friend: relationships.has(seeker.id, account.id),
    isLocal: false,
  })

  /** Whom they know already is suggested without being asked for: contacts by their names, then those of their groups. */
  serve(backend, matchPhoneContacts, ({ address_book: numbers, group_id }, person) => {
    const invitedTo = groups.byId(group_id)
    const group = invitedTo && isMember(invitedTo, person.id) ? invitedTo : undefined
    const shared = groups.all().filter((other) => isMember(other, person.id))
    const companions = groups.usersWithVisibleContact(person.id)
    const inPhoneBook = new Set(numbers.flatMap((number) => accounts.byPhone(number)?.id ?? []))
    const nameOf = (userId: string) => accounts.byId(userId)?.username ?? ''
    const contacts = [...inPhoneBook, ...relationships.of(person.id).map(([userId]) => userId)]
    const known = new Set([
      ...contacts.sort((one, other) => nameOf(one).localeCompare(nameOf(other))),
      ...shared
        .flatMap((other) => groups.membersWithoutAssistant(other).slice(0, 200))
        .map(({ userId }) => userId),
    ])
    known.delete(person.id)
    return [...known].flatMap((userId) => {
      const account = accounts.byId(userId)
      const email = companions.has(userId)
      const phone = email || inPhoneBook.has(userId)
      return account ? found(account, person, { phone, email, group }) : []
    })
  })

  /** Names are found by a part of them, numbers and addresses only whole: nobody is to try them out. */
  serve(backend, searchUsers, ({ user_info }, person) => {
    const words = user_info.replace(/\s/g, '').toLowerCase()
    if (words.length < 2) return []
    const name = normalizeForSearch(words)
    const byPhone = accounts.byPhone(words)
    const isFound = (account: Account) =>
      normalizeForSearch(account.username.replace(/\s/g, '')).includes(name) ||
      account.email === words ||
      account === byPhone
    return accounts
      .all()
      .filter((account) => account.id !== person.id && isFound(account))
      .slice(0, maxResults)
      .map((account) => found(account, person, { phone: account === byPhone }))
  })
}

/** "ch•••@zorvi.test" */
const maskEmail = (email: string) => email.replace(/^(.{1,2})[^@]*/, '$1•••')
