import { normalizeForSearch } from '../../src/core/format/normalizeForSearch'
import { getInviteSuggestions, searchUsers } from '../../src/model/person/peopleEndpoints'
import type { SearchUserBean } from '../../src/model/person/SearchUserBean'
import type { Account } from '../accounts/Accounts'
import type { Backend } from '../Backend'
import { serve } from '../serve'
import { accountHandle } from './accountHandle'
import { type Group, isMember } from './Groups'

const maxResults = 50

interface SearchResultOptions {
  /** The number in the searching user's phone book. */
  phone?: string | undefined
  /** Group to which the user wants to add members. */
  group?: Group | undefined
}

/** Finds users by phone contacts, name, phone number or email address. */
export function userSearchRoutes(backend: Backend): void {
  const { accounts, groups, contacts } = backend

  const toSearchResult = (
    account: Account,
    searcher: Account,
    { phone = '', group }: SearchResultOptions = {},
  ): SearchUserBean => ({
    user_id: account.id,
    user_name: account.username,
    avatar_url: account.avatarUrl,
    user_phone: phone,
    registration_credential: accountHandle(account),
    show_registration_credential: maskEmail(account.email),
    auth_type: 'email',
    last_login: '',
    is_member: group !== undefined && isMember(group, account.id),
    un_create: false,
    is_friend: contacts.has(searcher.id, account.id),
    isLocal: false,
  })

  /** Suggestions before the user types anything: their contacts by name, then members of their groups. */
  serve(backend, getInviteSuggestions, ({ address_book: numbers, group_id }, user) => {
    const requestedGroup = groups.byId(group_id)
    const group = requestedGroup && isMember(requestedGroup, user.id) ? requestedGroup : undefined
    const ownGroups = groups.all().filter((other) => isMember(other, user.id))
    const phoneContacts = new Map(
      numbers.flatMap((number) => {
        const account = accounts.byPhone(number)
        return account ? [[account.id, number]] : []
      }),
    )
    const nameOf = (userId: string) => accounts.byId(userId)?.username ?? ''
    const contactIds = [...phoneContacts.keys(), ...contacts.ofUser(user.id).map(([userId]) => userId)]
    const suggested = new Set([
      ...contactIds.sort((one, other) => nameOf(one).localeCompare(nameOf(other))),
      ...ownGroups
        .flatMap((other) => groups.membersWithoutAssistant(other).slice(0, 200))
        .map(({ userId }) => userId),
    ])
    suggested.delete(user.id)
    return [...suggested].flatMap((userId) => {
      const account = accounts.byId(userId)
      return account ? toSearchResult(account, user, { phone: phoneContacts.get(userId), group }) : []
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
      .map((account) => toSearchResult(account, user))
  })
}

/** "ch•••@z•••". Also hides the domain, because new users are named after the part before the "@". */
const maskEmail = (email: string) => email.replace(/^(.{0,2})[^@]+@(.).*/, '$1•••@$2•••')
