import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { testMessage } from '../../model/testing/testMessage'
import { openTestAgora, testConversation } from '../testing/openTestAgora'

test('the same group object stays in use after the group is renamed, deleted and restored', async () => {
  const { agora, client } = await openTestAgora([testConversation('1', { group_type: 10 })])
  const group = agora.getGroup('1', 'Somebody’s invitation')
  const titles: string[] = []
  autorun(() => titles.push(group.name))
  client.goOnline()
  await vi.waitFor(() => expect(agora.conversationList).toEqual([group]))
  expect(group).toMatchObject({ isGame: true, memberCount: 2 })

  const renamed = { translation: { key: 'group_renamed', variables: { new_name: 'Trip' } } }
  client.receiveMessage(testMessage({ content: 'Renamed', ...renamed }, { conversationId: '1' }))
  await vi.waitFor(() => expect(titles.slice(0, 3)).toEqual(['Somebody’s invitation', 'Group 1', 'Trip']))

  await agora.deleteConversation('1')
  expect([agora.conversationList, group.lastMessage]).toEqual([[], undefined])
  client.receiveMessage(testMessage({ content: 'Still there?' }, { conversationId: '1' }))
  await vi.waitFor(() => expect(agora.conversationList).toEqual([group]))
})
