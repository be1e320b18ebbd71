/*
 * Runs API calls against a fake back end that sends sparse, null or malformed replies, and checks
 * what the app makes of them. Each table row gives a call, a status, a body and the expected
 * answer, where `undefined` means no answer at all, as opposed to an empty one.
 */
import { expect, test } from 'vitest'
import { ask } from '../core/api/ask'
import type { Call } from '../core/api/call'
import { fakeBackend, Refusing } from '../core/testing/fakeBackend'
import { getGroupFiles } from './group/settingCalls'
import { registerFiles } from './message/fileCalls'
import { forwardMessages } from './message/messageCalls'
import { getMe, getSecurityParameter } from './person/ownCalls'
import { checkAddressBook, getAddableUsers } from './person/peopleCalls'
import { registerAccount } from './person/signInCalls'
import { getDialogue } from './task/taskCalls'
import { getDraftStatus } from './template/draftCalls'

/**
 * Holds just the fields that `GroupChatFile` marks as required. Its row adds `artifact_url: null`
 * to the reply and expects this object back without it.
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
/**
 * The row that uses this adds `docs: null` and compares only `type`, so other decoded fields can
 * change without failing it.
 */
const message = { id: 'm', idx: 0, message: '{}', sender: 'llm', type: 'tag' }

// The least with which another back end may answer: what is missing or null here may be so.
test.each<[Call, status: number, said: unknown, understood: unknown]>([
  [registerAccount, 201, { id: 7 }, { id: '7' }],
  [getMe, 200, { id: 7, birth_date: '2000-01-05T00:00:00Z' }, { id: '7', birthDate: '2000-01-05' }],
  [getSecurityParameter, 201, { encrypted_data: 'x' }, { encrypted_data: 'x' }],
  [getSecurityParameter, 302, { encrypted_data: 'x' }, undefined],
  [forwardMessages, 204, '', {}],
  [forwardMessages, 200, ['m'], {}],
  [forwardMessages, 403, { detail: 'Not a member' }, undefined],
  [checkAddressBook, 403, { detail: 'No' }, []],
  [checkAddressBook, 500, { detail: 'Busy' }, undefined],
  [getAddableUsers, 429, '', undefined],
  [getAddableUsers, 404, '', []],
  [getAddableUsers, 200, [{ user_id: 'ben', avatar_url: null }], [{ user_id: 'ben' }]],
  [registerFiles, 200, '', []],
  [registerFiles, 200, [{ doc_id: null }], [{}]],
  [registerFiles, 200, '<html>', undefined],
  [getGroupFiles, 200, { files: [{ ...file, artifact_url: null }] }, { files: [file] }],
  [
    getDialogue,
    200,
    { messages: [{ ...message, docs: null }] },
    { messages: [expect.objectContaining({ type: 'tag' })] },
  ],
  [
    getDraftStatus,
    200,
    { success: true, data: { d: { updated_at: 'soon' } } },
    { success: true, data: { d: {} } },
  ],
])('what another back end may say is understood, %#: $path', async (call, status, said, understood) => {
  // Strings go out verbatim, so '' is an empty body and '<html>' isn't JSON. Stringifying '' would
  // send two quote characters instead.
  const body = typeof said === 'string' ? said : JSON.stringify(said)
  fakeBackend([call, () => new Refusing(status, body)])
  // `toEqual` ignores properties that are undefined, so `[{}]` also matches `[{ doc_id: undefined
  // }]`, but an expected `undefined` doesn't match `{}` or `[]`.
  expect((await ask(call, { conversation_id: 'c' })).answer).toEqual(understood)
})
