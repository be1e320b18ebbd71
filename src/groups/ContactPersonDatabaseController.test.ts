/*
 * Runs the contacts controller against a test database and a fake back end whose two endpoints
 * share one mock, so each test queues the reply it needs. One contact, "cy", is stored up front,
 * and the database lives on across the tests. The tests cover the order of loading, stored names
 * first and fetched ones after, then replies that must not disturb the stored names, and finally
 * the request that a change sends.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeBackend, Refusing } from '../core/api/fakeBackend'
import { locator } from '../core/ServiceLocator'
import { signInTestUser } from '../core/signInTestUser'
import { openTestDatabase } from '../database/testDatabase'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { getRelationships, setRelationship } from '../model/person/peopleCalls'
import { ContactPersonDatabaseController } from './ContactPersonDatabaseController'
import { UserInfoUtil } from './UserInfoUtil'

const answer = vi.fn()
let asked: ReturnType<typeof fakeBackend>

beforeAll(async () => {
  // The database has to be open before the note below can be stored.
  await openTestDatabase()
  asked = fakeBackend([getRelationships, answer], [setRelationship, answer])
  signInTestUser('ana')
  await UserRelationshipHelper.upsertNotes('Old friend', 'ana', 'cy')
})
// Drops the previous controller, so that `start` builds a new one that loads again.
beforeEach(() => {
  locator.delete(ContactPersonDatabaseController)
})

const start = () => locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())

test('knows people by the names on the phone until the back end has told others', async () => {
  // Holds the reply back until `tell` is called, which leaves time to see the stored name on its
  // own.
  let tell = (_: object) => {}
  answer.mockReturnValueOnce(new Promise((resolve) => (tell = resolve)))
  const contacts = start()
  await vi.waitFor(() => expect(contacts.remarkNameOf('cy')).toBe('Old friend'))

  const data = [{ user_id: 'ben', remark_name: 'Benny' }, { user_id: 'di' }]
  tell({ success: true, data })
  await vi.waitFor(() => expect(contacts.remarkNameOf('ben')).toBe('Benny'))
  // The fetched list replaces the one in memory: "cy" isn't in it, and "di" came without a name.
  expect([contacts.remarkNameOf('cy'), contacts.remarkNameOf('di')]).toEqual([undefined, undefined])
  // Storing happens after the names are shown, hence the wait. A row without a name is enough for
  // "di" to exist.
  await vi.waitFor(async () => expect(await UserInfoUtil.checkNoteNameExist('di')).toBe(true))
  expect(await UserInfoUtil.checkNoteNameExist('eve')).toBe(false)
  // Fetched contacts are added to the stored ones, so "cy" keeps the old note. "di" has no note
  // and falls back to the third argument, "eve" with an empty third one to the second.
  expect(await UserInfoUtil.getUserName('cy', 'cyrus', '')).toBe('Old friend')
  expect(await UserInfoUtil.getUserName('di', 'diana', 'Dee')).toBe('Dee')
  expect(await UserInfoUtil.getUserName('eve', 'eve', '')).toBe('eve')
})

test.each([
  new Refusing(500),
  { success: false },
  { success: true, data: null },
  { success: true, data: [{ user_id: 7 }] },
])('%o changes nothing', async (reply) => {
  answer.mockReturnValueOnce(reply)
  const contacts = start()
  await vi.waitFor(() => expect(contacts.userRelationships.length).toBeGreaterThan(0))
  // Gives the reply time to be handled; otherwise the check could pass before it had any effect.
  await new Promise((resolve) => setTimeout(resolve, 10))
  expect(contacts.remarkNameOf('cy')).toBe('Old friend')
})

test('tells the back end what somebody is called', async () => {
  answer.mockReturnValueOnce({ data: { is_friend: true } })
  const change = { targetUserId: 'ben', remarkName: 'B', optionType: 3, friendSource: 3 }
  // Built without the locator, so no loading uses up the queued reply.
  const contacts = new ContactPersonDatabaseController()
  expect(await contacts.setContactPersonRemarkName(change)).toMatchObject({ isFriend: true })
  expect(asked.at(-1)?.[1]).toEqual({
    target_user_id: 'ben',
    relationship_type: 1,
    option_type: 3,
    friend_source: 3,
    remark_name: 'B',
    is_toWay: false,
  })
  answer.mockReturnValueOnce({ success: false, message: 'Gone' })
  expect(await contacts.setUserRelationShip('ben')).toBe(false)
})
