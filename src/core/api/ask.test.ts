/*
 * Runs `ask` against a fake back end and checks both directions: which path and fields a request
 * turns into, and which `data` comes out of a response. The fake records each request as the
 * declared path plus its fields, so path parameters show up there under their own names.
 */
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

test('puts request fields into the path where it names them', async () => {
  const requests = fakeBackend([rename, () => ({ success: true })])
  // The slash is sent as "%2F", so "a/b" stays a single path segment.
  expect((await ask(rename, { party_id: 'a/b', name: 'New' })).data).toEqual({ success: true })
  expect(requests).toEqual([['/api/party/:party_id/name', { party_id: 'a/b', name: 'New' }]])
})

test("uses the fields' JSON names and leaves out missing optional fields", async () => {
  // `undefined` keeps the default codec, which accepts any response, so that the options after it
  // can be set.
  const invite = endpoint(
    'POST',
    '/api/guests',
    { guests: listOf(Guest), byWhom: named('by', text), note: optional(text) },
    undefined,
    { statusRange: [201, 201] },
  )
  const requests = fakeBackend([invite, () => ({})])
  const { data } = await ask(invite, { guests: [{ id: 'a', isLate: true }], byWhom: 'Ana' })
  expect(data).toEqual({})
  // A missing field inside a record is written as null, but the missing top-level `note` is left
  // out.
  expect(requests[0]![1]).toEqual({ guests: [{ id: 'a', age: null, is_late: true }], by: 'Ana' })
})

// Encoding can't help here: it leaves dots unchanged, and an empty id would give
// "/api/party//name".
test.each(['', '.', '..'])(
  'sends nothing if a path parameter would change the path: "%s"',
  async (party_id) => {
    const respond = vi.fn()
    fakeBackend([rename, respond])
    expect((await ask(rename, { party_id, name: 'New' })).status).toBeUndefined()
    expect(respond).not.toHaveBeenCalled()
  },
)

// In the second row, "3" isn't an integer, so only `age` is dropped; `{ age: 4 }` lacks its
// required id and 5 isn't a record, so both items go.
test.each([
  [[{ id: 'a', age: 3, is_late: true }], [{ id: 'a', age: 3, isLate: true }], 'all'],
  [[{ id: 'a', age: '3' }, { age: 4 }, 5], [{ id: 'a' }], undefined],
  [{ guests: [] }, undefined, undefined],
])(
  'with the response %j, a lenient codec drops invalid parts and a strict one rejects everything',
  async (json, lenient, strict) => {
    fakeBackend([guests(true), () => json])
    expect((await ask(guests(false), { page: 1 })).data).toEqual(lenient)
    // The third column only matters as truthy or not: if set, the strict codec must return the
    // same as the lenient one.
    expect((await ask(guests(true), { page: 1 })).data).toEqual(strict && lenient)
  },
)

test('returns no data for an error response', async () => {
  fakeBackend([rename, () => new ErrorResponse(409, { detail: 'Taken' })])
  const response = await ask(rename, { party_id: 'a', name: 'New' })
  expect([response.status, response.body, response.data]).toEqual([409, { detail: 'Taken' }, undefined])
})
