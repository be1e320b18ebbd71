// @vitest-environment jsdom
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { GroupType } from '../../model/group/GroupExtension'
import { openTestAgora, testConversation } from '../testing/openTestAgora'

beforeEach(() => {
  localStorage.clear()
  locator.delete(StorageService)
})

// Disbanding closes the chat page and the settings above it, but not the contacts page below. In
// the second case, /Call can't be dismissed and stays open, together with /Invite above it. In the
// third, no page belongs to the group, so the stack stays as it is.
test.each([
  ['/Home /Chat /Settings', '/Home'],
  ['/Home /Contacts /Chat /Settings /Call /Invite', '/Home /Contacts /Call /Invite'],
  ['/Home /Game /Payment', '/Home /Game /Payment'],
])('open pages when a group is disbanded: %s → %s', async (before, after) => {
  const { agora, client } = await openTestAgora([testConversation('1')])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
  for (const name of before.split(' ').slice(1)) {
    void navigator.push({ name, kind: 'page', render: () => null, isDismissible: name !== '/Call' })
    // Has to follow the push directly, while the new page is still on top.
    if (name === '/Chat') agora.getGroup('1').openPages.add(navigator.top)
  }
  // The handler ignores the event if the client still finds the group, so the conversation has to
  // go first.
  client.localConversations.delete('1')
  client.emit('group', 'destroyed', '1', 'Group 1')
  // The handler works asynchronously and closes pages before it removes the group from the list,
  // so an empty list means that the stack can be checked.
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(0))
  expect(navigator.stack.map(({ name }) => name).join(' ')).toBe(after)
})

// Removal from a game closes its page. After disbanding, the page stays open, because the game
// room itself announces the end.
test.each([
  ['userRemoved', '/Home'],
  ['destroyed', '/Home /Game'],
] as const)('open pages after the event "%s" of a game: %s', async (event, pages) => {
  const { agora, client } = await openTestAgora([testConversation('1', { group_type: GroupType.game })])
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(1))
  navigator.replaceAll({ name: '/Home', kind: 'page', render: () => null })
  void navigator.push({ name: '/Game', kind: 'page', render: () => null })
  agora.getGroup('1').openPages.add(navigator.top)
  client.localConversations.delete('1')
  client.emit('group', event, '1', 'Group 1')
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(0))
  expect(navigator.stack.map(({ name }) => name).join(' ')).toBe(pages)
})
