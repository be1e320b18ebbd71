import { searchable } from '../../src/core/format/searchable'
import { checkAddressBook, getAddableUsers } from '../../src/model/person/peopleCalls'
import type { SearchUserBean } from '../../src/model/person/SearchUserBean'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { hiddenCredential } from './credentials'
import { type Group, isMember } from './Groups'

const mostFound = 50

/** What the seeker knows of somebody already: the rest is not told. */
interface Known {
  number: boolean
  address?: boolean
  /** Whether they are in it. */
  group?: Group | undefined
}

/** Finding people: by the numbers in somebody's phone book, or by what they are called. */
export function peopleRoutes(backend: Backend): void {
  const { accounts, groups, relationships } = backend

  const found = (account: Account, seeker: Account, known: Known): SearchUserBean => ({
    user_id: account.id,
    user_name: account.username,
    avatar_url: account.avatarUrl,
    user_phone: (known.number && account.phone) || '',
    registration_credential: known.address ? account.email : hiddenCredential(account),
    show_registration_credential: masked(account.email),
    auth_type: 'email',
    last_login: '',
    is_member: known.group !== undefined && isMember(known.group, account.id),
    un_create: false,
    is_friend: relationships.has(seeker.id, account.id),
    isLocal: false,
  })

  /** Whom they know already is suggested without being asked for: contacts by their names, then those of their groups. */
  serve(backend, checkAddressBook, ({ address_book: numbers, group_id }, person) => {
    const invitedTo = groups.byId(group_id)
    const group = invitedTo && isMember(invitedTo, person.id) ? invitedTo : undefined
    const shared = groups.all().filter((other) => isMember(other, person.id))
    const companions = groups.companionsOf(person.id)
    const inPhoneBook = new Set(numbers.flatMap((number) => accounts.byPhone(number)?.id ?? []))
    const nameOf = (userId: string) => accounts.byId(userId)?.username ?? ''
    const contacts = [...inPhoneBook, ...relationships.of(person.id).map(([userId]) => userId)]
    const known = new Set([
      ...contacts.sort((one, other) => nameOf(one).localeCompare(nameOf(other))),
      ...shared.flatMap((other) => groups.people(other).slice(0, 200)).map(({ userId }) => userId),
    ])
    known.delete(person.id)
    return [...known].flatMap((userId) => {
      const account = accounts.byId(userId)
      const address = companions.has(userId)
      const number = address || inPhoneBook.has(userId)
      return account ? found(account, person, { number, address, group }) : []
    })
  })

  /** Names are found by a part of them, numbers and addresses only whole: nobody is to try them out. */
  serve(backend, getAddableUsers, ({ user_info }, person) => {
    const words = user_info.replace(/\s/g, '').toLowerCase()
    if (words.length < 2) return []
    const name = searchable(words)
    const byPhone = accounts.byPhone(words)
    const isFound = (account: Account) =>
      searchable(account.username.replace(/\s/g, '')).includes(name) ||
      account.email === words ||
      account === byPhone
    return accounts
      .all()
      .filter((account) => account.id !== person.id && isFound(account))
      .slice(0, mostFound)
      .map((account) => found(account, person, { number: account === byPhone }))
  })
}

/** "ch•••@zorvi.test" */
const masked = (email: string) => email.replace(/^(.{1,2})[^@]*/, '$1•••')
