// @vitest-environment jsdom
import { act, render } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { MessageUpdated } from '../../core/events/MessageUpdated'
import { S } from '../../l10n/S'
import { GroupAssistantActionType } from '../../model/message/GroupAssistantActionType'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import { testMessage } from '../../model/testing/testMessage'
import { type Conversation, ConversationContext } from '../Conversation'
import { MessageLiveRegion } from './MessageLiveRegion'

beforeAll(() => S.load('en'))

test('announces messages of others in this group once, and a streamed answer when it is complete', async () => {
  vi.useFakeTimers()
  const conversation = { group: { imGroupId: 'group' }, userId: 'ana' } as Conversation
  const { container } = render(
    <ConversationContext value={conversation}>
      <MessageLiveRegion />
    </ConversationContext>,
  )
  const announced = () => [...container.querySelectorAll('p')].map(({ dataset }) => dataset.text)
  const messageFrom = (id: string, username: string, content: string) => ({
    content,
    sender_user: { id, username },
  })
  const answer = (content: string, id: string) =>
    testMessage(
      { ...messageFrom('0', 'Zorvi', content), content_type: 1, message_type: 4, streaming_type: 0 },
      { id },
    )

  const notice = {
    content: 'Zorvi is executing a task.',
    content_type: 1,
    message_type: GroupChatMessageType.system,
  }
  await act(async () => {
    eventBus.fire(new AgoraMessageEvent(testMessage({ ...messageFrom('0', 'Zorvi', ''), ...notice })))
    eventBus.fire(new AgoraMessageEvent(testMessage(messageFrom('ben', 'Ben', 'Hello'))))
    eventBus.fire(new AgoraMessageEvent(testMessage(messageFrom('ana', 'Ana', 'Hi'))))
    const taskStart = {
      assistant_action_type: GroupAssistantActionType.generateThingStart,
      payload: { title: 'Trains' },
    }
    eventBus.fire(new AgoraMessageEvent(testMessage({ ...messageFrom('0', 'Zorvi', '{}'), ...taskStart })))
    eventBus.fire(
      new AgoraMessageEvent(testMessage(messageFrom('ben', 'Ben', 'Not here'), { conversationId: 'other' })),
    )
    eventBus.fire(new AgoraMessageEvent(answer('It', 'a')))
    await vi.advanceTimersByTimeAsync(1000)
    eventBus.fire(new MessageUpdated(answer('It rains', 'a')))
    await vi.advanceTimersByTimeAsync(1000)
  })
  expect(announced()).toEqual([notice.content, 'Ben: Hello'])
  await act(() => vi.advanceTimersByTimeAsync(1000))
  expect(announced()).toEqual([notice.content, 'Ben: Hello', 'Zorvi: It rains'])
  vi.useRealTimers()
})
