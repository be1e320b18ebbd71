import { normalizeForSearch } from '../../src/core/format/normalizeForSearch'
import { getInviteSuggestions, searchUsers } from '../../src/model/person/peopleEndpoints'
import type { SearchUserBean } from '../../src/model/person/SearchUserBean'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { accountHandle } from './accountHandle'
import { type Group, isMember } from './Groups'

const maxResults = 50

/** Details that the searching user already knows about the other one. Everything else is hidden. */
interface KnownContact {
  isPhoneKnown: boolean
  isEmailKnown?: boolean
  /** Group to which the user wants to add members. */
  group?: Group | undefined
}

/** Finds users by phone contacts, name, phone number or email address. */
export function userSearchRoutes(backend: Backend): void {
  const { accounts, groups, contacts } = backend

  const toSearchResult = (
    account: Account,
    searcher: Account,
    knownContact: KnownContact,
  ): SearchUserBean => ({
    user_id: account.id,
    user_name: account.username,
    avatar_url: account.avatarUrl,
    user_phone: (knownContact.isPhoneKnown && account.phone) || '',
    registration_credential: knownContact.isEmailKnown ? account.email : accountHandle(account),
    show_registration_credential: maskEmail(account.email),
    auth_type: 'email',
    last_login: '',
    is_member: knownContact.group !== undefined && isMember(knownContact.group, account.id),
    un_create: false,
    is_friend: contacts.has(searcher.id, account.id),
    isLocal: false,
  })

  /** Suggestions before the user types anything: their contacts by name, then members of their groups. */
  serve(backend, getInviteSuggestions, ({ address_book: numbers, group_id }, user) => {
    const requestedGroup = groups.byId(group_id)
    const group = requestedGroup && isMember(requestedGroup, user.id) ? requestedGroup : undefined
    const ownGroups = groups.all().filter((other) => isMember(other, user.id))
    const usersWithVisibleContact = groups.usersWithVisibleContact(user.id)
    const phoneContacts = new Set(numbers.flatMap((number) => accounts.byPhone(number)?.id ?? []))
    const nameOf = (userId: string) => accounts.byId(userId)?.username ?? ''
    const contactIds = [...phoneContacts, ...contacts.ofUser(user.id).map(([userId]) => userId)]
    const suggested = new Set([
      ...contactIds.sort((one, other) => nameOf(one).localeCompare(nameOf(other))),
      ...ownGroups
        .flatMap((other) => groups.membersWithoutAssistant(other).slice(0, 200))
        .map(({ userId }) => userId),
    ])
    suggested.delete(user.id)
    return [...suggested].flatMap((userId) => {
      const account = accounts.byId(userId)
      const isEmailKnown = usersWithVisibleContact.has(userId)
      const isPhoneKnown = isEmailKnown || phoneContacts.has(userId)
      return account ? toSearchResult(account, user, { isPhoneKnown, isEmailKnown, group }) : []
    })
  })

  /**
   * Names also match partially. Phone numbers and email addresses must match completely, so that nobody can guess them.
   */
  serve(backend, searchUsers, ({ user_info }, user) => {
    const query = user_info.replace(/\s/g, '').toLowerCase()
    if (query.length < 2) return []
    const name = normalizeForSearch(query)
    const byPhone = accounts.byPhone(query)
    const isMatch = (account: Account) =>
      normalizeForSearch(account.username.replace(/\s/g, '')).includes(name) ||
      account.email === query ||
      account === byPhone
    return accounts
      .all()
      .filter((account) => account.id !== user.id && isMatch(account))
      .slice(0, maxResults)
      .map((account) => toSearchResult(account, user, { isPhoneKnown: account === byPhone }))
  })
}

/** "ch•••@zorvi.test" */
const maskEmail = (email: string) => email.replace(/^(.{1,2})[^@]*/, '$1•••')
