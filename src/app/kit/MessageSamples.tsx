import { useState } from 'react'
import { GroupChatMessageItem } from '../../conversation/bubbles/GroupChatMessageItem'
import { type Conversation, ConversationContext } from '../../conversation/Conversation'
import { readMessage } from '../../model/message/readMessage'
import { testMessage } from '../../model/testing/testMessage'
import { Piece } from './Exhibit'

interface Props {
  /** In which they are said. */
  conversation: Conversation
  /** As the back end sends them. */
  samples: Record<string, Record<string, unknown>[]>
}

export function MessageSamples({ conversation, samples }: Props) {
  const [pieces] = useState(() =>
    Object.entries(samples).map(([name, payloads]) => ({
      name,
      messages: payloads.map((payload) => readMessage(testMessage(payload))!),
    })),
  )
  return (
    <ConversationContext value={conversation}>
      {pieces.map(({ name, messages }) => (
        <Piece key={name} name={name}>
          <div style={{ flex: '0 0 100%', marginInline: 'calc(-16 * var(--u))' }}>
            {messages.map((message) => (
              <GroupChatMessageItem key={message.key} message={message} />
            ))}
          </div>
        </Piece>
      ))}
    </ConversationContext>
  )
}
