import { runInAction } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { VoiceAutoplay } from '../../voice/VoiceAutoplay'
import { GroupMembers } from './GroupMembers'
import { MessageList } from './MessageList'
import { TaskStatusTracker } from './TaskStatusTracker'

/** State shared by the parts of `GroupChatMessageController`. */
export class SharedConversationState {
  readonly currentUserId = currentUserId()
  readonly list = new MessageList()
  readonly members: GroupMembers
  readonly voiceAutoplay: VoiceAutoplay
  readonly taskStatusTracker = new TaskStatusTracker()
  private latestGameMessage: GroupChatMessageModel | undefined

  constructor(
    readonly group: GroupChat,
    readonly isGameRoom: boolean,
  ) {
    this.members = new GroupMembers(group, this.list)
    this.voiceAutoplay = new VoiceAutoplay(group.imGroupId, isGameRoom)
  }

  isOwnMessage({ sender_user }: GroupChatMessageModel): boolean {
    return sender_user?.id !== undefined && sender_user.id === this.currentUserId
  }

  /**
   * Marks the newest game message, the only one that offers suggested replies. Messages from history are passed newest
   * first, so they only count if none is marked yet.
   */
  markLatestGameMessage(message: GroupChatMessageModel, isFromHistory = false): void {
    const { latestGameMessage: latest } = this
    if (message.payload?.event_key !== 'tencent_game_message' || (latest && isFromHistory)) return
    this.latestGameMessage = message
    runInAction(() => {
      if (latest) latest.isLatestGameMessage = false
      message.isLatestGameMessage = true
    })
  }
}
