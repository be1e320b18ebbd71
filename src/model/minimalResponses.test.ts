/*
 * Sends each endpoint a canned status and body through the fake back end, then compares what `ask`
 * returns as `data`. The rows separate three results: `undefined` when the call counts as failed,
 * an empty default when a refusal or blank body still counts as an answer, and a record whose null
 * or unreadable fields are dropped. `searchUsers` shows the split: 404 gives an empty list, but
 * 429 gives `undefined`.
 */
import { expect, test } from 'vitest'
import { ask } from '../core/api/ask'
import type { Endpoint } from '../core/api/endpoint'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { getGroupFiles } from './group/settingEndpoints'
import { registerFiles } from './message/fileEndpoints'
import { forwardMessages } from './message/messageEndpoints'
import { getOwnProfile, getThirdPartySettings } from './person/ownEndpoints'
import { getInviteSuggestions, searchUsers } from './person/peopleEndpoints'
import { registerAccount } from './person/signInEndpoints'
import { getFinishedTaskSteps } from './task/taskEndpoints'
import { getTemplateGenerationStatuses } from './template/draftEndpoints'

/**
 * Also the expected value in the `getGroupFiles` row, so the empty `updated_at` has to come
 * through as it is, while a null `artifact_url` has to vanish.
 */
const file = {
  id: 'f',
  group_id: 'g',
  user_id: 'u',
  object_id: 'o',
  object_type: 1,
  artifact_index: 0,
  created_at: '2030-01-01T10:00:00',
  updated_at: '',
  is_deleted: false,
  title: 'Trip',
}
const message = { id: 'm', idx: 0, message: '{}', sender: 'llm', type: 'tag' }

// Minimal responses that other back ends may send. Fields that are missing or null here are optional.
test.each<[Endpoint, status: number, responseBody: unknown, data: unknown]>([
  [registerAccount, 201, { id: 7 }, { id: '7' }],
  [getOwnProfile, 200, { id: 7, birth_date: '2000-01-05T00:00:00Z' }, { id: '7', birthDate: '2000-01-05' }],
  [getThirdPartySettings, 201, { encrypted_data: 'x' }, { encrypted_data: 'x' }],
  [getThirdPartySettings, 302, { encrypted_data: 'x' }, undefined],
  [forwardMessages, 204, '', {}],
  [forwardMessages, 200, ['m'], {}],
  [forwardMessages, 403, { detail: 'Not a member' }, undefined],
  [getInviteSuggestions, 403, { detail: 'No' }, []],
  [getInviteSuggestions, 500, { detail: 'Busy' }, undefined],
  [searchUsers, 429, '', undefined],
  [searchUsers, 404, '', []],
  [searchUsers, 200, [{ user_id: 'ben', avatar_url: null }], [{ user_id: 'ben' }]],
  [registerFiles, 200, '', []],
  [registerFiles, 200, [{ doc_id: null }], [{}]],
  [registerFiles, 200, '<html>', undefined],
  [getGroupFiles, 200, { files: [{ ...file, artifact_url: null }] }, { files: [file] }],
  [
    getFinishedTaskSteps,
    200,
    { messages: [{ ...message, docs: null }] },
    { messages: [expect.objectContaining({ type: 'tag' })] },
  ],
  [
    getTemplateGenerationStatuses,
    200,
    { success: true, data: { d: { updated_at: 'soon' } } },
    { success: true, data: { d: {} } },
  ],
])('$path: status $1 with $2 is read as $3', async (endpoint, status, responseBody, data) => {
  // Strings are sent raw, which allows an empty body or one that isn't JSON, such as `<html>`.
  // Anything else is serialised, so `{ id: 7 }` goes out as `{"id":7}`.
  const body = typeof responseBody === 'string' ? responseBody : JSON.stringify(responseBody)
  fakeBackend([endpoint, () => new ErrorResponse(status, body)])
  // `toEqual` ignores keys that are `undefined`, so `[{}]` also matches a record holding `doc_id:
  // undefined`.
  expect((await ask(endpoint, { conversation_id: 'c' })).data).toEqual(data)
})
