// @vitest-environment jsdom
import { render } from '@testing-library/react'
import { beforeAll, expect, test, vi } from 'vitest'
import { S } from '../../../l10n/S'
import { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { type Conversation, ConversationContext } from '../../Conversation'
import { MessageText } from './MessageText'

// jsdom does no layout, so there are no sizes to observe.
vi.mock('../../../ui/screen/observeSize', () => ({ observeSize: () => undefined }))

beforeAll(() => S.load('en'))

test('completes unfinished Markdown in an answer that has just started, but not in an older one', () => {
  const message = new GroupChatMessageModel({ sender_user: { id: '0' }, message_type: 4, content: '2 **a' })
  // Mounts a new tree on each call, because the age of the message is worked out while rendering
  // and the passing of time alone triggers no update.
  const renderText = () =>
    render(
      <ConversationContext value={{ isGameRoom: false } as Conversation}>
        <MessageText message={message} />
      </ConversationContext>,
    ).container.textContent
  message.arrivedAt = performance.now()
  expect(renderText()).toBe('2 a')
  // Now the answer counts as finished, so the unclosed "**" stays visible as typed.
  message.arrivedAt -= 5000
  expect(renderText()).toBe('2 **a')
})
