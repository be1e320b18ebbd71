import { useState } from 'react'
import { GroupChatMessageItem } from '../../../chat/bubbles/GroupChatMessageItem'
import { ConversationContext } from '../../../chat/screen/Conversation'
import { ConversationScreen } from '../../../chat/screen/ConversationScreen'
import { GroupChat } from '../../../model/group/GroupChat'
import { readMessage } from '../../../model/message/readMessage'
import { testMessage } from '../../../model/message/testMessage'
import { Piece } from '../Exhibit'
import { messages } from './messages'

export const exhibit = {
  title: 'Messages',
  render: () => <Messages />,
}

function Messages() {
  const [screen] = useState(
    () => new ConversationScreen(Object.assign(new GroupChat('group'), { name: 'Lisbon in May' })),
  )
  const [pieces] = useState(() =>
    Object.entries(messages).map(([name, payloads]) => ({
      name,
      messages: payloads.map((payload) => readMessage(testMessage(payload))!),
    })),
  )
  return (
    <ConversationContext value={screen}>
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
