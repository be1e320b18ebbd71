import { useState } from 'react'
import { ConversationScreen } from '../../../chat/ConversationScreen'
import { GroupChat } from '../../../model/group/GroupChat'
import { MessageSamples } from '../MessageSamples'
import { gameCards } from './gameMessages'
import { messages } from './messages'

export const exhibit = {
  title: 'Messages',
  render: () => <Messages />,
}

function Messages() {
  const [screen] = useState(
    () => new ConversationScreen(Object.assign(new GroupChat('group'), { name: 'Lisbon in May' })),
  )
  return <MessageSamples conversation={screen} samples={{ ...messages, ...gameCards }} />
}
