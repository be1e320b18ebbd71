/*
 * Runs the contacts controller against a fake back end and a test database that all tests here
 * share. One `respond` mock answers both the contact list and the changes to a contact, so queued
 * responses are used up in the order of the requests. Stored names carry over between tests: ana's
 * name for cy is "Old friend" until the renaming test makes it "Cyrus", so the order of the tests
 * matters.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { openTestDatabase } from '../database/testing/testDatabase'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { getContacts, saveContact } from '../model/person/peopleEndpoints'
import { ContactPersonDatabaseController } from './ContactPersonDatabaseController'

const respond = vi.fn()
let requests: ReturnType<typeof fakeBackend>

beforeAll(async () => {
  await openTestDatabase()
  requests = fakeBackend([getContacts, respond], [saveContact, respond])
  signInTestUser('ana')
  await UserRelationshipHelper.upsertNotes('Old friend', 'ana', 'cy')
})
beforeEach(() => {
  locator.delete(ContactPersonDatabaseController)
})

const createController = () =>
  locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())

test('shows the stored names until the back end has responded, and then only its names', async () => {
  let respondLater = (_: object) => {}
  // The response stays pending until `respondLater` is called, so the name below can only come
  // from the database.
  respond.mockReturnValueOnce(new Promise((resolve) => (respondLater = resolve)))
  const contacts = createController()
  await vi.waitFor(() => expect(contacts.remarkNameOf('cy')).toBe('Old friend'))

  const data = [{ user_id: 'ben', remark_name: 'Benny' }, { user_id: 'di' }]
  respondLater({ success: true, data })
  await vi.waitFor(() => expect(contacts.remarkNameOf('ben')).toBe('Benny'))
  // cy was stored but isn't in the response, which replaces the whole map. di is in it with an
  // empty name, so `remarkNameOf` gives undefined although `isContact` is true.
  expect([contacts.remarkNameOf('cy'), contacts.remarkNameOf('di')]).toEqual([undefined, undefined])
  expect(['di', 'eve'].map((id) => contacts.isContact(id))).toEqual([true, false])
  const people = [
    { id: 'ben', username: 'ben', usernick: 'Big B' },
    { id: 'di', username: 'diana', usernick: 'Dee' },
    { id: 'eve', username: 'eve', usernick: '' },
  ]
  // One person for each step of the fallback: custom name, name in the group, username.
  expect(people.map((person) => contacts.displayNameOf(person))).toEqual(['Benny', 'Dee', 'eve'])
})

test.each([
  new ErrorResponse(500),
  { success: false },
  { success: true, data: null },
  { success: true, data: [{ user_id: 7 }] },
])('keeps the stored names after the response %o', async (response) => {
  // The first response is for the contact list, the second for `setRemarkName`. That one has to
  // fail, or "Refused" would replace the stored name.
  respond.mockReturnValueOnce(response).mockReturnValueOnce(new ErrorResponse(500))
  const contacts = createController()
  // `requests` grows across the tests, so a new request shows only by comparison. Waiting for it
  // makes sure that the list takes the first queued response.
  const requestCount = requests.length
  await vi.waitFor(() => expect(requests.length).toBeGreaterThan(requestCount))
  // The response to this comes after the one above.
  await contacts.setRemarkName('cy', 'Refused')
  expect(contacts.remarkNameOf('cy')).toBe('Old friend')
})

test('retries until the back end responds, but not after a refusal', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  respond.mockReturnValueOnce(new ErrorResponse(500)).mockReturnValueOnce(new ErrorResponse(429))
  respond.mockReturnValueOnce({ success: true, data: [{ user_id: 'gil', remark_name: 'Gilly' }] })
  const contacts = createController()
  await vi.waitFor(() => {
    // The first retry is due after 2,000 ms and the second 4,000 ms later, because the delay
    // doubles. Small steps leave time between them for the database and the responses.
    vi.advanceTimersByTime(500)
    expect(contacts.remarkNameOf('gil')).toBe('Gilly')
  })
  locator.delete(ContactPersonDatabaseController)
  respond.mockReset().mockReturnValue({ success: false })
  createController()
  await vi.waitFor(() => expect(respond).toHaveBeenCalled())
  // A refusal yields an empty list, which sets no timer. A minute is the longest retry delay, so a
  // scheduled retry would have shown up by now.
  await vi.advanceTimersByTimeAsync(60_000)
  expect(respond).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a custom name shows once the back end has accepted it, and after a restart', async () => {
  respond.mockResolvedValue({ success: true, data: {} })
  const contacts = createController()
  // The stored names replace the whole map when they arrive, so a name set before that would
  // vanish from it.
  await vi.waitFor(() => expect(contacts.isContact('cy')).toBe(true))
  expect(await contacts.setRemarkName('cy', 'Cyrus')).toBe(true)
  expect(requests.at(-1)?.[1]).toEqual({
    target_user_id: 'cy',
    relationship_type: 1,
    option_type: 3,
    friend_source: 3,
    remark_name: 'Cyrus',
    is_toWay: false,
  })
  // The response has `data` but also `success: false`, and `setRemarkName` needs both to be right.
  respond.mockResolvedValue({ success: false, data: { target_user_is_exist: false } })
  expect(await contacts.setRemarkName('cy', 'Gone')).toBe(false)
  respond.mockResolvedValue(new ErrorResponse(500))
  expect(await contacts.setRemarkName('cy', 'Nobody')).toBe(false)
  expect(await contacts.addContact('fay')).toBe(false)
  expect([contacts.remarkNameOf('cy'), contacts.isContact('fay')]).toEqual(['Cyrus', false])

  // A new controller stands for the restart. The back end still answers with an error, so "Cyrus"
  // must come from the database.
  locator.delete(ContactPersonDatabaseController)
  const next = createController()
  await vi.waitFor(() => expect(next.remarkNameOf('cy')).toBe('Cyrus'))
})

test("a contact's new name isn't stored for the next user if the back end accepts it only after a sign-out", async () => {
  respond.mockResolvedValue({ success: true, data: {} })
  const contacts = createController()
  let respondLater = (_: object) => {}
  respond.mockReturnValue(new Promise((resolve) => (respondLater = resolve)))
  const renaming = contacts.setRemarkName('cy', 'Secret')
  // The controller is no longer the one in the locator when the response arrives, so
  // `saveRemarkName` stops early. Otherwise it would store the name under `currentUserId()`, which
  // is ben by then.
  locator.delete(ContactPersonDatabaseController)
  signInTestUser('ben')
  respondLater({ success: true, data: {} })
  await renaming
  expect(await UserRelationshipHelper.getAllNotess('ben')).toEqual([])
  signInTestUser('ana')
})
