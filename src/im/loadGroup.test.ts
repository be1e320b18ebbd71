/*
 * Checks what `loadMembers` writes into a group: the assistant's name and picture, the user's own
 * entry and, when requests overlap, the members from the latest one that brought data.
 */
import { expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GroupChat } from '../model/group/GroupChat'
import { getGroupUsers } from '../model/group/groupCalls'
import { loadMembers } from './loadGroup'

// The name falls back from `usernick` to `username`, past an empty string too, and finally to the
// name the group had before the request, `Skipper`.
test.each([
  [
    { username: 'Zorvi', usernick: 'Captain', avatar_url: 'https://a.test/1.png' },
    'Captain',
    'https://a.test/1.png',
  ],
  [{ username: 'Zorvi', usernick: '', avatar_url: 'https://none.test/0.png' }, 'Zorvi', ''],
  [{ username: 'Zorvi' }, 'Zorvi', ''],
  [{}, 'Skipper', ''],
])('the assistant %j is called %s and looks like "%s"', async (assistant, name, avatar) => {
  vi.stubEnv('VITE_DEFAULT_AVATAR_HOST', 'none.test')
  signInTestUser('ana')
  fakeBackend([getGroupUsers, () => ({ users: [{ id: '0', ...assistant }] })])
  const group = new GroupChat('1')
  group.setAssistantProfile('Skipper', '')
  await loadMembers(group)
  expect([group.assistantName, group.assistantAvatar]).toEqual([name, avatar])
})

test('the user is known among the members, also where the back end doesn’t point them out', async () => {
  signInTestUser('ana')
  const users = [{ id: 'ben' }, { id: 'ana', usernick: 'A.' }]
  // At first neither `current_user` nor a known member exists, so the list gives `A.`; then
  // `current_user` brings `Annie`; the third time the known member goes before the list, so
  // `Annie` stays.
  const answers = [{ users }, { users, current_user: { id: 'ana', usernick: 'Annie' } }, { users }]
  fakeBackend([getGroupUsers, () => answers.shift()!])
  const group = new GroupChat('1')
  const names: unknown[] = []
  while (answers.length > 0) {
    await loadMembers(group)
    names.push(group.currentMember?.usernick)
  }
  expect(names).toEqual(['A.', 'Annie', 'Annie'])
})

test('the last to ask knows best who is there and what the assistant is called, unless they get no answer', async () => {
  signInTestUser('ana')
  const answers: ((answer: object) => void)[] = []
  fakeBackend([getGroupUsers, () => new Promise((resolve) => answers.push(resolve))])
  const group = new GroupChat('1')
  const loads = [1, 2, 3].map(() => loadMembers(group))
  await vi.waitFor(() => expect(answers).toHaveLength(3))
  const told = (...names: string[]) => ({ users: names.map((username, id) => ({ id: `${id}`, username })) })
  // The third request fails and isn't recorded, so the second may still fill in its two members.
  answers[2]!(new ErrorResponse())
  answers[1]!(told('Zorvi', 'Ben'))
  await loads[1]
  group.setAssistantProfile('Captain', '')
  answers[0]!(told('Zorvi'))
  await Promise.all(loads)
  expect([group.members.length, group.assistantName]).toEqual([2, 'Captain'])

  const load = loadMembers(group)
  await vi.waitFor(() => expect(answers).toHaveLength(4))
  // Renamed while the request is under way: the name no longer equals the one noted at its start,
  // so `Captain` from the answer is ignored, while the members are still replaced.
  group.setAssistantProfile('Skipper', '')
  answers[3]!(told('Captain'))
  await load
  expect([group.members.length, group.assistantName]).toEqual([1, 'Skipper'])
})
