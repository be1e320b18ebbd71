import { createContext, useContext } from 'react'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { MessageInputController } from './composer/MessageInputController'
import type { GroupChatMessageController } from './controller/GroupChatMessageController'

/** What a player has chosen on a card that asks. */
export type GameInviteAction = 'invite' | 'createCharacter' | 'continueAlone'

/** What the room of a game does for the messages in it. */
export interface GameActions {
  /** Nobody answers any more. */
  readonly isOver: boolean
  /** Suggests answers to it. */
  replyForMe(message: GroupChatMessageModel): void
  handleInviteAction(action: GameInviteAction, message: GroupChatMessageModel): void
  /** It has come just now, and may take its time to appear. */
  shouldAnimateIn(message: GroupChatMessageModel): boolean
}

/** What the views of one conversation share. Screens may lie on top of each other, and each has its own. */
export interface Conversation {
  readonly controller: GroupChatMessageController
  readonly composer: MessageInputController
  readonly group: GroupChat
  /** The signed-in user's. */
  readonly userId: string
  /** As in the user's own profile; messages may have an older one. */
  readonly ownAvatarUrl: string
  readonly isGameRoom: boolean
  readonly game?: GameActions
  /** Resolves when the message is on the screen. */
  scrollToMessage(message: GroupChatMessageModel): Promise<void>
  scrollToNewest(): void
}

export const ConversationContext = createContext<Conversation | undefined>(undefined)

export function useConversation(): Conversation {
  const conversation = useContext(ConversationContext)
  if (!conversation) throw new Error('Only views inside a conversation may ask for it')
  return conversation
}
