import { expect, test, vi } from 'vitest'
import { flag, integer, listOf, named, recordOf, required, strictly, text } from '../json/Codec'
import { ErrorResponse, fakeBackend } from '../testing/fakeBackend'
import { ask } from './ask'
import { endpoint, optional } from './endpoint'

const Guest = recordOf({ id: required(text), age: integer, isLate: named('is_late', flag) })
const rename = endpoint('PUT', '/api/party/:party_id/name', {
  party_id: text,
  name: text,
  note: optional(text),
})
const guests = (isStrict: boolean) =>
  endpoint('GET', '/api/guests', { page: integer }, isStrict ? strictly(listOf(Guest)) : listOf(Guest))

test('what is asked goes into the path where it is named there', async () => {
  const asked = fakeBackend([rename, () => ({ success: true })])
  expect((await ask(rename, { party_id: 'a/b', name: 'New' })).data).toEqual({ success: true })
  expect(asked).toEqual([['/api/party/:party_id/name', { party_id: 'a/b', name: 'New' }]])
})

test('what has another name in JSON goes by that name, and what is left out stays out', async () => {
  const invite = endpoint(
    'POST',
    '/api/guests',
    { guests: listOf(Guest), byWhom: named('by', text), note: optional(text) },
    undefined,
    { statusRange: [201, 201] },
  )
  const asked = fakeBackend([invite, () => ({})])
  const { data } = await ask(invite, { guests: [{ id: 'a', isLate: true }], byWhom: 'Ana' })
  expect(data).toEqual({})
  expect(asked[0]![1]).toEqual({ guests: [{ id: 'a', age: null, is_late: true }], by: 'Ana' })
})

test.each(['', '.', '..'])(
  'nothing is sent to another address than the declared one: "%s"',
  async (party_id) => {
    const answer = vi.fn()
    fakeBackend([rename, answer])
    expect((await ask(rename, { party_id, name: 'New' })).status).toBeUndefined()
    expect(answer).not.toHaveBeenCalled()
  },
)

test.each([
  [[{ id: 'a', age: 3, is_late: true }], [{ id: 'a', age: 3, isLate: true }], 'all'],
  [[{ id: 'a', age: '3' }, { age: 4 }, 5], [{ id: 'a' }], undefined],
  [{ guests: [] }, undefined, undefined],
])(
  'of %j, a lenient reader takes what it can and a strict one all or nothing',
  async (json, lenient, strict) => {
    fakeBackend([guests(true), () => json])
    expect((await ask(guests(false), { page: 1 })).data).toEqual(lenient)
    expect((await ask(guests(true), { page: 1 })).data).toEqual(strict && lenient)
  },
)

test('a refusal has no answer', async () => {
  fakeBackend([rename, () => new ErrorResponse(409, { detail: 'Taken' })])
  const reply = await ask(rename, { party_id: 'a', name: 'New' })
  expect([reply.status, reply.body, reply.data]).toEqual([409, { detail: 'Taken' }, undefined])
})
