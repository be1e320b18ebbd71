/*
 * Renders raw message payloads with the same bubbles as a chat. Each payload is completed by
 * `testMessage` and turned into a model by `parseMessage`, and the bubbles get their conversation
 * from the context around them.
 */
import { useState } from 'react'
import { GroupChatMessageItem } from '../../conversation/bubbles/GroupChatMessageItem'
import { type Conversation, ConversationContext } from '../../conversation/Conversation'
import { parseMessage } from '../../model/message/parseMessage'
import { testMessage } from '../../model/testing/testMessage'
import { Example } from './Exhibit'

interface Props {
  /** The conversation that the messages belong to. */
  conversation: Conversation
  /** Raw messages as sent by the back end, by the name of their example. */
  payloadsByName: Record<string, Record<string, unknown>[]>
}

export function MessageSamples({ conversation, payloadsByName }: Props) {
  // Parses once, when the component mounts, so the bubbles keep the same models across renders.
  // Payloads passed later are ignored. Each payload must be one that `parseMessage` accepts, as
  // its result is used without a check.
  const [samples] = useState(() =>
    Object.entries(payloadsByName).map(([name, payloads]) => ({
      name,
      messages: payloads.map((payload) => parseMessage(testMessage(payload))!),
    })),
  )
  return (
    <ConversationContext value={conversation}>
      {samples.map(({ name, messages }) => (
        <Example key={name} name={name}>
          <div style={{ flex: '0 0 100%', marginInline: 'calc(-16 * var(--u))' }}>
            {messages.map((message) => (
              <GroupChatMessageItem key={message.key} message={message} />
            ))}
          </div>
        </Example>
      ))}
    </ConversationContext>
  )
}
