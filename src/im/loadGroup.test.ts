import { expect, test, vi } from 'vitest'
import { fakeBackend } from '../core/testing/fakeBackend'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GroupChat } from '../model/group/GroupChat'
import { getGroupUsers } from '../model/group/groupCalls'
import { loadMembers } from './loadGroup'

test.each([
  [
    { username: 'Zorvi', usernick: 'Captain', avatar_url: 'https://a.test/1.png' },
    'Captain',
    'https://a.test/1.png',
  ],
  [{ username: 'Zorvi', usernick: '', avatar_url: 'https://none.test/0.png' }, 'Zorvi', ''],
  [{ username: 'Zorvi' }, 'Zorvi', ''],
])('the assistant %j is called %s and looks like "%s"', async (assistant, name, avatar) => {
  vi.stubEnv('VITE_DEFAULT_AVATAR_HOST', 'none.test')
  signInTestUser('ana')
  fakeBackend([getGroupUsers, () => ({ users: [{ id: '0', ...assistant }] })])
  const group = new GroupChat('1')
  await loadMembers(group)
  expect([group.assistantName, group.assistantAvatar]).toEqual([name, avatar])
})
