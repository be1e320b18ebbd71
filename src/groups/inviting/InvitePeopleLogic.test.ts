/*
 * Checks how phone book names are matched to users, and how InvitePeopleLogic loads, caches,
 * selects and searches contacts. A fake back end answers the requests, and createPhoneContacts
 * stands in for the browser's contact picker. Several tests build a second logic for the same user
 * to see what the first one left in the cache. The beforeEach block must run before a logic is
 * created, because the logic looks up the contact database and the user's cache key on
 * construction.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
import { getInviteSuggestions, searchUsers } from '../../model/person/peopleEndpoints'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { applyPhoneBookNames } from './applyPhoneBookNames'
import { InvitePeopleLogic } from './InvitePeopleLogic'

/**
 * Has a phone number but no email address, so a phone book entry can match him by number alone.
 */
const ben = { user_id: '2', user_name: 'Ben', user_phone: '+44 7700 900123', auth_type: 'email' }
/**
 * The other way round: no phone number, and mixed case in the address. The address is compared
 * because `auth_type` is 'email'.
 */
const cy = { user_id: '3', user_name: 'Cy', registration_credential: 'Cy@a.test', auth_type: 'email' }
const createContact = (name: string, phone: string, email = '') => ({ name, phone, email })

test.each([
  ['the same number without country code', createContact('Benny', '7700900123'), ben, 'Benny'],
  ['the same number with an international prefix', createContact('Benny', '00447700900123'), ben, 'Benny'],
  ['the national number', createContact('Benny', '07700 900123'), ben, 'Benny'],
  ['the same number with an optional zero', createContact('Benny', '+44 (0)7700 900123'), ben, 'Benny'],
  ['only the last digits', createContact('Taxi', '123'), ben, 'Ben'],
  ['a different number', createContact('Benny', '7700900124'), ben, 'Ben'],
  ['no digits', createContact('Benny', '+'), ben, 'Ben'],
  ['the same email address in lower case', createContact('Cyrus', '', 'cy@A.test'), cy, 'Cyrus'],
])('if the phone book has %s, the user is shown as $3', (_, contact, user, name) => {
  // The first user has no `user_id` and is skipped. Were he kept, `matched` would be him and not
  // the user under test.
  const [matched] = applyPhoneBookNames([contact], [{ user_name: 'nobody' }, user])
  // A name that differs from `user_name` can come from the phone book alone: 'Benny' means that a
  // contact matched and `isLocal` is true, while 'Ben' means no match and false.
  expect(matched).toMatchObject({
    user_id: user.user_id,
    appUserName: name,
    isLocal: name !== user.user_name,
  })
})

/**
 * With `undefined`, `pick` resolves to undefined, which the logic treats as the user declining.
 */
const createPhoneContacts = (contacts: ReturnType<typeof createContact>[] | undefined) => ({
  isAvailable: true,
  pick: async () =>
    contacts?.map(({ name, phone, email }) => ({ displayName: name, phones: [phone], emails: [email] })),
})

beforeEach(() => {
  signInTestUser(crypto.randomUUID())
  const contacts = locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  // A remark for Cy, whose id is '3'. The searches for 'brother' and '민ㅅ' find him through it.
  contacts.remarkNames = new Map([['3', 'Little brother 민수']])
})

test('lists users from the phone book, and shows them at once the next time', async () => {
  // Cy is suggested to everybody, whereas Ben is returned once the address book holds a number.
  // The list thus grows from 1 to 2 after picking.
  const requests = fakeBackend([
    getInviteSuggestions,
    ({ address_book }) => (address_book.length ? [ben, cy] : [cy]),
  ])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts([createContact('Benny', '7700 900123')]))
  await logic.loadContacts()
  expect([logic.shouldExplainContactsAccess, logic.contactList.length]).toEqual([true, 1])
  await logic.pickContacts()
  expect([logic.canPickContacts, logic.contactList.length]).toEqual([true, 2])

  const group = new GroupChat('1')
  group.groupId = 'g'
  // This is Cy's id. A list of members that isn't empty also counts as known, which lets the
  // cached contacts appear before the response.
  group.members = [{ id: '3' }]
  const nextLogic = new InvitePeopleLogic(group, createPhoneContacts(undefined))
  // Not awaited yet, so that the next two checks see what comes from the cache.
  const loading = nextLogic.loadContacts()
  expect(nextLogic.contactList.map(({ appUserName }) => appUserName)).toEqual(['Benny', 'Cy'])
  expect(nextLogic.contactList.map((user) => nextLogic.isMember(user))).toEqual([false, true])
  await loading
  // The number was picked as '7700 900123' and is sent without the space. It comes from the cache,
  // as this logic never picked contacts.
  expect(requests.at(-1)?.[1]).toEqual({ address_book: ['7700900123'], group_id: 'g' })
})

test('keeps contacts that were picked before the first response arrived', async () => {
  // Replaced at once by the real resolver, because a promise runs its executor synchronously.
  let respondToFirst = (_: object) => {}
  const firstResponse = new Promise<object>((resolve) => {
    respondToFirst = resolve
  })
  fakeBackend([getInviteSuggestions, ({ address_book }) => (address_book.length ? [ben, cy] : firstResponse)])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts([createContact('Benny', '7700 900123')]))
  const loading = logic.loadContacts()
  await logic.pickContacts()
  // The first request answers last. Its id is 1 while the latest is 2, so its list without Ben is
  // dropped.
  respondToFirst([cy])
  await loading
  expect(logic.contactList.map(({ appUserName }) => appUserName)).toEqual(['Benny', 'Cy'])
})

test('shows cached contacts only if the members are known, and deselects members', async () => {
  // Used up in this order: the first fills the cache, the second fails, and the third reports Ben
  // as a member.
  const responses = [[ben, cy], new ErrorResponse(), [{ ...ben, is_member: true }, cy]]
  fakeBackend([getInviteSuggestions, () => responses.shift()!])
  await new InvitePeopleLogic(undefined, createPhoneContacts(undefined)).loadContacts()
  const group = new GroupChat('1')
  // `members` is left empty, so the logic can't tell who is in the group and holds back the cached
  // contacts. After the failed request the list is therefore still empty.
  group.groupId = 'g'
  const logic = new InvitePeopleLogic(group, createPhoneContacts(undefined))
  await logic.loadContacts()
  expect(logic.contactList).toEqual([])
  for (const user of [ben, cy]) logic.toggleMemberSelected(user)
  await logic.loadContacts()
  // Both were selected, but the third response marks Ben as a member, which removes him from the
  // selection.
  expect(logic.selectedMembers).toEqual([cy])
})

test('doesn’t ask for contacts on its own after the user declined', async () => {
  fakeBackend([getInviteSuggestions, () => []])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts(undefined))
  await logic.pickContacts()
  expect([logic.canPickContacts, logic.shouldExplainContactsAccess]).toEqual([true, false])
})

// Spaces are ignored, so 'B en' finds Ben. 'b', '77' and '민' are expected to find nobody although
// a name, number or remark contains them: contactList returns nothing for text that
// isValidSearchInput refuses.
test.each([
  ['', ['Ben', 'Cy']],
  ['b', []],
  ['B en', ['Ben']],
  ['77', []],
  ['770', ['Ben']],
  ['brother', ['Cy']],
  ['민', []],
  ['민ㅅ', ['Cy']],
  ['cyrus@mail.test', ['Cy']],
  // Selected earlier, but not a contact.
  ['di a', ['Diana']],
])('a search for "%s" shows %j', async (text, names) => {
  // The back end hides other users' email addresses, but finds them.
  fakeBackend([getInviteSuggestions, () => [ben, cy]], [searchUsers, () => [cy]])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts(undefined))
  await logic.loadContacts()
  // Neither fake response contains Diana, so a search can reach her through the selection alone.
  logic.toggleMemberSelected({ user_id: '4', user_name: 'Diana' })
  logic.onTextChanged(text)
  await vi.waitFor(() => expect(logic.contactList.map(({ user_name }) => user_name)).toEqual(names))
})
