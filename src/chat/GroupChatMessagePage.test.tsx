// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { observer } from 'mobx-react-lite'
import { expect, test, vi } from 'vitest'
import { useConversation } from '../conversation/Conversation'
import { IsOpen } from '../core/navigator/useIsOpen'
import { openTestAgora, testConversation } from '../im/testing/openTestAgora'
import { S } from '../l10n/S'
import { testMessage } from '../model/testing/testMessage'
import { GroupChatMessagePage } from './GroupChatMessagePage'

vi.mock('./ConversationBar', () => ({ ConversationBar: () => null }))
vi.mock('../conversation/composer/MessageComposer', () => ({ MessageComposer: () => null }))
vi.mock('../conversation/list/MessageListView', () => ({
  MessageListView: observer(() => useConversation().controller.messageList.map(({ content }) => content)),
}))

test('a prepared page shows what was said last, and nothing else comes of it before it is open', async () => {
  await S.load('en')
  const { agora, client } = await openTestAgora([testConversation('1'), testConversation('2')])
  client.connect()
  await vi.waitFor(() => expect(agora.conversationList).toHaveLength(2))
  const say = (content: string, to: string) =>
    client.deliver(testMessage({ content, sender_user: { id: 'ben' } }, { to, conversationId: to }))
  for (const content of '123456789') say(content, '1')
  say('one of many that the service has', '2')
  const group = agora.groupOf('1')
  await vi.waitFor(() => expect(group.unreadCount).toBe(9))

  expect(await agora.readAhead('2')).toEqual([])
  void agora.readAhead('1')
  expect(await agora.messagesAhead('2')).toEqual([])
  const page = (isOpen: boolean) => (
    <IsOpen value={isOpen}>
      <GroupChatMessagePage group={group} />
    </IsOpen>
  )
  const { container, rerender, unmount } = render(page(false))
  await vi.waitFor(() => expect(container.textContent).toBe('98765432'))
  expect([group.isOnScreen, group.unreadCount]).toEqual([false, 9])
  rerender(page(true))
  await vi.waitFor(() => expect(group.unreadCount).toBe(0))
  expect([group.isOnScreen, container.textContent]).toEqual([true, '987654321'])
  unmount()
  expect(group.isOnScreen).toBe(false)
})
