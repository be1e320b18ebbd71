import { createContext, useContext } from 'react'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { MessageInputController } from './composer/MessageInputController'
import type { GroupChatMessageController } from './controller/GroupChatMessageController'

/** Button that the player tapped on a card suggesting to invite friends or to create a character. */
export type GameInviteAction = 'invite' | 'createCharacter' | 'continueAlone'

/** The part of the game room that its message bubbles use. */
export interface GameActions {
  readonly isOver: boolean
  /** Suggests replies to the message. */
  replyForMe(message: GroupChatMessageModel): void
  handleInviteAction(action: GameInviteAction, message: GroupChatMessageModel): void
  /** True if the message has only just arrived. Its text is then revealed gradually. */
  shouldAnimateIn(message: GroupChatMessageModel): boolean
}

/** Shared by the views of an open conversation. Several can be open on top of each other, each with its own. */
export interface Conversation {
  readonly controller: GroupChatMessageController
  readonly composer: MessageInputController
  readonly group: GroupChat
  /** Id of the signed-in user. */
  readonly userId: string
  /** From the user's current profile. Messages may still contain an older one. */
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
  if (!conversation) throw new Error('useConversation needs a ConversationContext around the view')
  return conversation
}
