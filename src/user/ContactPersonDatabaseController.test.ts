import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { fakeBackend, Refusing } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { openTestDatabase } from '../database/testing/testDatabase'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'
import { getRelationships, setRelationship } from '../model/person/peopleCalls'
import { ContactPersonDatabaseController } from './ContactPersonDatabaseController'

const answer = vi.fn()
let asked: ReturnType<typeof fakeBackend>

beforeAll(async () => {
  await openTestDatabase()
  asked = fakeBackend([getRelationships, answer], [setRelationship, answer])
  signInTestUser('ana')
  await UserRelationshipHelper.upsertNotes('Old friend', 'ana', 'cy')
})
beforeEach(() => {
  locator.delete(ContactPersonDatabaseController)
})

const start = () => locator.put(ContactPersonDatabaseController, () => new ContactPersonDatabaseController())

test('knows people by the names on the phone until the back end has told others', async () => {
  let tell = (_: object) => {}
  answer.mockReturnValueOnce(new Promise((resolve) => (tell = resolve)))
  const contacts = start()
  await vi.waitFor(() => expect(contacts.remarkNameOf('cy')).toBe('Old friend'))

  const data = [{ user_id: 'ben', remark_name: 'Benny' }, { user_id: 'di' }]
  tell({ success: true, data })
  await vi.waitFor(() => expect(contacts.remarkNameOf('ben')).toBe('Benny'))
  expect([contacts.remarkNameOf('cy'), contacts.remarkNameOf('di')]).toEqual([undefined, undefined])
  expect(['di', 'eve'].map((id) => contacts.isContact(id))).toEqual([true, false])
  const people = [
    { id: 'ben', username: 'ben', usernick: 'Big B' },
    { id: 'di', username: 'diana', usernick: 'Dee' },
    { id: 'eve', username: 'eve', usernick: '' },
  ]
  expect(people.map((person) => contacts.nameOf(person))).toEqual(['Benny', 'Dee', 'eve'])
})

test.each([
  new Refusing(500),
  { success: false },
  { success: true, data: null },
  { success: true, data: [{ user_id: 7 }] },
])('%o changes nothing', async (reply) => {
  answer.mockReturnValueOnce(reply).mockReturnValueOnce(new Refusing(500))
  const contacts = start()
  const questions = asked.length
  await vi.waitFor(() => expect(asked.length).toBeGreaterThan(questions))
  // Answered after the first.
  await contacts.rename('cy', 'Refused')
  expect(contacts.remarkNameOf('cy')).toBe('Old friend')
})

test('asks again until there is an answer, and a refusal is one', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  answer.mockReturnValueOnce(new Refusing(500)).mockReturnValueOnce(new Refusing(429))
  answer.mockReturnValueOnce({ success: true, data: [{ user_id: 'gil', remark_name: 'Gilly' }] })
  const contacts = start()
  await vi.waitFor(() => {
    vi.advanceTimersByTime(500)
    expect(contacts.remarkNameOf('gil')).toBe('Gilly')
  })
  locator.delete(ContactPersonDatabaseController)
  answer.mockReset().mockReturnValue({ success: false })
  start()
  await vi.waitFor(() => expect(answer).toHaveBeenCalled())
  await vi.advanceTimersByTimeAsync(60_000)
  expect(answer).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a name for somebody shows once the back end has taken it, and at the next start', async () => {
  answer.mockResolvedValue({ success: true, data: {} })
  const contacts = start()
  await vi.waitFor(() => expect(contacts.isContact('cy')).toBe(true))
  expect(await contacts.rename('cy', 'Cyrus')).toBe(true)
  expect(asked.at(-1)?.[1]).toEqual({
    target_user_id: 'cy',
    relationship_type: 1,
    option_type: 3,
    friend_source: 3,
    remark_name: 'Cyrus',
    is_toWay: false,
  })
  answer.mockResolvedValue({ success: false, data: { target_user_is_exist: false } })
  expect(await contacts.rename('cy', 'Gone')).toBe(false)
  answer.mockResolvedValue(new Refusing(500))
  expect(await contacts.rename('cy', 'Nobody')).toBe(false)
  expect(await contacts.add('fay')).toBe(false)
  expect([contacts.remarkNameOf('cy'), contacts.isContact('fay')]).toEqual(['Cyrus', false])

  locator.delete(ContactPersonDatabaseController)
  const next = start()
  await vi.waitFor(() => expect(next.remarkNameOf('cy')).toBe('Cyrus'))
})

test('a name that the back end takes after a sign-out is not kept for whoever signs in next', async () => {
  answer.mockResolvedValue({ success: true, data: {} })
  const contacts = start()
  let tell = (_: object) => {}
  answer.mockReturnValue(new Promise((resolve) => (tell = resolve)))
  const renaming = contacts.rename('cy', 'Secret')
  locator.delete(ContactPersonDatabaseController)
  signInTestUser('ben')
  tell({ success: true, data: {} })
  await renaming
  expect(await UserRelationshipHelper.getAllNotess('ben')).toEqual([])
  signInTestUser('ana')
})
