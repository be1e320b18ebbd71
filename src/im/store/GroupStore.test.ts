/*
 * Checks two promises of the group store: callers can keep one group object through every change,
 * and the list order follows message times. The first test runs a whole test client and waits for
 * its events; the second calls the store directly.
 */
import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { testMessage } from '../../model/testing/testMessage'
import { openTestAgora, testConversation } from '../testing/openTestAgora'
import { GroupStore } from './GroupStore'

test('the same group object stays in use after the group is renamed, deleted and restored', async () => {
  const { agora, client } = await openTestAgora([testConversation('1', { group_type: 10 })])
  const group = agora.getGroup('1', 'Somebody’s invitation')
  const titles: string[] = []
  // Runs once right away, so the placeholder name is recorded before the client goes online.
  autorun(() => titles.push(group.name))
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toEqual([group]))
  expect(group).toMatchObject({ isGame: true, memberCount: 2 })

  const renamed = { translation: { key: 'group_renamed', variables: { new_name: 'Trip' } } }
  client.receiveMessage(testMessage({ content: 'Renamed', ...renamed }, { conversationId: '1' }))
  await vi.waitFor(() => expect(titles.slice(0, 3)).toEqual(['Somebody’s invitation', 'Group 1', 'Trip']))

  await agora.deleteConversation('1')
  // Deleting empties the list and the group's message fields, but `GroupStore` keeps the object in
  // its map for the next message.
  expect([agora.conversationList, group.lastMessage]).toEqual([[], undefined])
  client.receiveMessage(testMessage({ content: 'Still there?' }, { conversationId: '1' }))
  await vi.waitFor(() => expect(agora.conversationList).toEqual([group]))
})

test('moves a group up when a message that was written there offline is sent', () => {
  const store = new GroupStore()
  const setLatestMessage = (conversationId: string, id: string, serverTime: number) => {
    const latestMessage = testMessage({ content: 'Hi' }, { id, conversationId, serverTime })
    store.updateConversations([testConversation(conversationId, {}, { latestMessage })])
    return store.conversationList.map(({ imGroupId }) => imGroupId)
  }
  setLatestMessage('1', 'written offline', 1)
  expect(setLatestMessage('2', 'received', 2)).toEqual(['2', '1'])
  // The id is unchanged and only the time rises from 1 to 3, past group 2's 2. Comparing ids would
  // leave group 1 below.
  expect(setLatestMessage('1', 'written offline', 3)).toEqual(['1', '2'])
})
