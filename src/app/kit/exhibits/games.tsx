/*
 * Shows the sample game messages inside a game conversation made for this page, without joining a
 * real game.
 */
import { useState } from 'react'
import { GameConversation } from '../../../games/room/GameConversation'
import { GameRoom } from '../../../games/room/GameRoom'
import { GroupChat } from '../../../model/group/GroupChat'
import { MessageSamples } from '../MessageSamples'
import { gameMessages } from './gameMessages'

export const exhibit = {
  title: 'Games',
  render: () => <GameMessageGallery />,
}

function GameMessageGallery() {
  // The initializer function runs once per mount, so re-rendering keeps the same conversation.
  // Group and room share the id 'game'.
  const [conversation] = useState(
    () =>
      new GameConversation(
        new GroupChat('game'),
        new GameRoom({ groupId: 'game', game: { gameName: 'Grey Point' } }),
      ),
  )
  return <MessageSamples conversation={conversation} payloadsByName={gameMessages} />
}
