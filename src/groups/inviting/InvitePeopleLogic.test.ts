import { beforeEach, expect, test } from 'vitest'
import { locator } from '../../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { GroupChat } from '../../model/group/GroupChat'
import { matchPhoneContacts } from '../../model/person/peopleCalls'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { InvitePeopleLogic } from './InvitePeopleLogic'
import { matchContacts } from './matchContacts'

const ben = { user_id: '2', user_name: 'Ben', user_phone: '+44 7700 900123', auth_type: 'email' }
const cy = { user_id: '3', user_name: 'Cy', registration_credential: 'Cy@a.test', auth_type: 'email' }
const createContact = (name: string, phone: string, email = '') => ({ name, phone, email })

test.each([
  ['the same number without its country', createContact('Benny', '7700900123'), ben, 'Benny'],
  ['a longer one', createContact('Benny', '00447700900123'), ben, 'Benny'],
  ['the number as it is dialled at home', createContact('Benny', '07700 900123'), ben, 'Benny'],
  ['both ways in one', createContact('Benny', '+44 (0)7700 900123'), ben, 'Benny'],
  ['a short number that it ends with', createContact('Taxi', '123'), ben, 'Ben'],
  ['another number', createContact('Benny', '7700900124'), ben, 'Ben'],
  ['no digits at all', createContact('Benny', '+'), ben, 'Ben'],
  ['the same address', createContact('Cyrus', '', 'cy@A.test'), cy, 'Cyrus'],
])('the phone book has %s', (_, known, person, name) => {
  const [matched] = matchContacts([known], [{ user_name: 'nobody' }, person])
  expect(matched).toMatchObject({
    user_id: person.user_id,
    appUserName: name,
    isLocal: name !== person.user_name,
  })
})

const createPhoneContacts = (people: ReturnType<typeof createContact>[] | undefined) => ({
  isAvailable: true,
  pick: async () =>
    people?.map(({ name, phone, email }) => ({ displayName: name, phones: [phone], emails: [email] })),
})

beforeEach(() => {
  signInTestUser(crypto.randomUUID())
  const contacts = locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())
  contacts.remarkNames = new Map([['3', 'Little brother 민수']])
})

test('whom the phone book has is known, now and the next time', async () => {
  const asked = fakeBackend([
    matchPhoneContacts,
    ({ address_book }) => (address_book.length ? [ben, cy] : [cy]),
  ])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts([createContact('Benny', '7700 900123')]))
  await logic.loadContacts()
  expect([logic.shouldExplainContactsAccess, logic.contactList.length]).toEqual([true, 1])
  await logic.pickContacts()
  expect([logic.canPickContacts, logic.contactList.length]).toEqual([true, 2])

  const group = new GroupChat('1')
  group.groupId = 'g'
  group.members = [{ id: '3' }]
  const next = new InvitePeopleLogic(group, createPhoneContacts(undefined))
  const loading = next.loadContacts()
  expect(next.contactList.map(({ appUserName }) => appUserName)).toEqual(['Benny', 'Cy'])
  expect(next.contactList.map((person) => next.isMember(person))).toEqual([false, true])
  await loading
  expect(asked.at(-1)?.[1]).toEqual({ address_book: ['7700900123'], group_id: 'g' })
})

test('whom the user picks while the first answer is on its way stays', async () => {
  let answerFirst = (_: object) => {}
  const first = new Promise<object>((resolve) => {
    answerFirst = resolve
  })
  fakeBackend([matchPhoneContacts, ({ address_book }) => (address_book.length ? [ben, cy] : first)])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts([createContact('Benny', '7700 900123')]))
  const loading = logic.loadContacts()
  await logic.pickContacts()
  answerFirst([cy])
  await loading
  expect(logic.contactList.map(({ appUserName }) => appUserName)).toEqual(['Benny', 'Cy'])
})

test('nobody can be chosen while it is unknown who is a member', async () => {
  const answers = [[ben, cy], new ErrorResponse(), [{ ...ben, is_member: true }, cy]]
  fakeBackend([matchPhoneContacts, () => answers.shift()!])
  await new InvitePeopleLogic(undefined, createPhoneContacts(undefined)).loadContacts()
  const group = new GroupChat('1')
  group.groupId = 'g'
  const logic = new InvitePeopleLogic(group, createPhoneContacts(undefined))
  await logic.loadContacts()
  expect(logic.contactList).toEqual([])
  for (const person of [ben, cy]) logic.toggleMemberSelected(person)
  await logic.loadContacts()
  expect(logic.selectedMembers).toEqual([cy])
})

test('who declines is not asked again unasked', async () => {
  fakeBackend([matchPhoneContacts, () => []])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts(undefined))
  await logic.pickContacts()
  expect([logic.canPickContacts, logic.shouldExplainContactsAccess]).toEqual([true, false])
})

test.each([
  ['', ['Ben', 'Cy']],
  ['b', []],
  ['B en', ['Ben']],
  ['77', []],
  ['770', ['Ben']],
  ['brother', ['Cy']],
  ['민', []],
  ['민ㅅ', ['Cy']],
  // Chosen earlier, though not among the contacts.
  ['di a', ['Diana']],
])('a search for "%s" shows %j', async (text, names) => {
  fakeBackend([matchPhoneContacts, () => [ben, cy]])
  const logic = new InvitePeopleLogic(undefined, createPhoneContacts(undefined))
  await logic.loadContacts()
  logic.toggleMemberSelected({ user_id: '4', user_name: 'Diana' })
  logic.onTextChanged(text)
  expect(logic.contactList.map(({ user_name }) => user_name)).toEqual(names)
})
