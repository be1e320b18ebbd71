/*
 * Checks how `loadMembers` updates a group from successive and overlapping responses, with the
 * fake back end answering in an order that the last test controls by hand.
 */
import { expect, test, vi } from 'vitest'
import { ErrorResponse, fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GroupChat } from '../model/group/GroupChat'
import { getGroupUsers } from '../model/group/groupEndpoints'
import { loadMembers } from './loadMembers'

test.each([
  [
    { username: 'Zorvi', usernick: 'Captain', avatar_url: 'https://a.test/1.png' },
    'Captain',
    'https://a.test/1.png',
  ],
  [{ username: 'Zorvi', usernick: '', avatar_url: 'https://none.test/0.png' }, 'Zorvi', ''],
  [{ username: 'Zorvi' }, 'Zorvi', ''],
  [{}, 'Skipper', ''],
])('assistant %j → name "%s", avatar "%s"', async (assistant, name, avatar) => {
  // The picture in the second row lies on this host, and is expected to come out empty, just like
  // a missing one.
  vi.stubEnv('VITE_DEFAULT_AVATAR_HOST', 'none.test')
  signInTestUser('ana')
  fakeBackend([getGroupUsers, () => ({ users: [{ id: '0', ...assistant }] })])
  const group = new GroupChat('1')
  group.setAssistantProfile('Skipper', '')
  await loadMembers(group)
  expect([group.assistantName, group.assistantAvatar]).toEqual([name, avatar])
})

test('finds the current user among the members if the response has no `current_user`', async () => {
  signInTestUser('ana')
  const users = [{ id: 'ben' }, { id: 'ana', usernick: 'A.' }]
  const answers = [{ users }, { users, current_user: { id: 'ana', usernick: 'Annie' } }, { users }]
  // Each load takes one response off the array, so the loop below ends after three rounds on the
  // same group, which carries `currentMember` from one to the next.
  fakeBackend([getGroupUsers, () => answers.shift()!])
  const group = new GroupChat('1')
  const names: unknown[] = []
  while (answers.length > 0) {
    await loadMembers(group)
    names.push(group.currentMember?.usernick)
  }
  expect(names).toEqual(['A.', 'Annie', 'Annie'])
})

test('the response to the latest successful request wins, but keeps a name that the assistant got meanwhile', async () => {
  signInTestUser('ana')
  const respond: ((response: object) => void)[] = []
  fakeBackend([getGroupUsers, () => new Promise((resolve) => respond.push(resolve))])
  const group = new GroupChat('1')
  const loads = [1, 2, 3].map(() => loadMembers(group))
  // All three requests must be pending before the first response, since the resolvers are picked
  // by index and the last is used first.
  await vi.waitFor(() => expect(respond).toHaveLength(3))
  const members = (...names: string[]) => ({
    users: names.map((username, id) => ({ id: `${id}`, username })),
  })
  respond[2]!(new ErrorResponse())
  respond[1]!(members('Zorvi', 'Ben'))
  // Waits until the second response is recorded with its two members. The first request has a
  // lower id, so its response is then dropped whole: the count stays 2 and `Captain` stays too.
  await loads[1]
  group.setAssistantProfile('Captain', '')
  respond[0]!(members('Zorvi'))
  await Promise.all(loads)
  expect([group.members.length, group.assistantName]).toEqual([2, 'Captain'])

  const load = loadMembers(group)
  await vi.waitFor(() => expect(respond).toHaveLength(4))
  // The request started while the name was `Captain`. The change to `Skipper` marks the profile as
  // newer than the response, which therefore only replaces the members, now one.
  group.setAssistantProfile('Skipper', '')
  respond[3]!(members('Captain'))
  await load
  expect([group.members.length, group.assistantName]).toEqual([1, 'Skipper'])
})
