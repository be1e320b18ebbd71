/*
 * Shows the sample messages and game cards as bubbles of one made-up group. `render` returns a
 * component because the state hook needs one of its own: `KitPage` calls `render` as a plain
 * function.
 */
import { useState } from 'react'
import { ChatScreenModel } from '../../../chat/ChatScreenModel'
import { GroupChat } from '../../../model/group/GroupChat'
import { MessageSamples } from '../MessageSamples'
import { gameCards } from './gameMessages'
import { messages } from './messages'

export const exhibit = {
  title: 'Messages',
  render: () => <MessageGallery />,
}

function MessageGallery() {
  const [screen] = useState(
    () => new ChatScreenModel(Object.assign(new GroupChat('group'), { name: 'Lisbon in May' })),
  )
  // If both collections had an example of the same name, only the one from `gameCards` would be
  // shown.
  return <MessageSamples conversation={screen} payloadsByName={{ ...messages, ...gameCards }} />
}
