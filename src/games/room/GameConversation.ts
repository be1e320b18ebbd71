import { compareStructural, reaction, runInAction } from 'mobx'
import { bubbleKind } from '../../conversation/bubbles/bubbleKind'
import type { GameActions } from '../../conversation/Conversation'
import { ConversationScreenModel } from '../../conversation/ConversationScreenModel'
import { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import type { RouteEntry } from '../../core/navigator/Navigator'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupGameInputController } from '../composer/GroupGameInputController'

/** Somebody who has been composing for so long has given up. */
const typingTimeout = 10_000

/** What is told and answered in a game. */
export class GameConversation extends ConversationScreenModel<GroupGameInputController> {
  readonly isGameRoom = true

  constructor(
    group: GroupChat,
    readonly game: GameActions,
    page?: RouteEntry,
  ) {
    const controller = new GroupChatMessageController(group, { isGameRoom: true })
    super(group, controller, new GroupGameInputController(controller), page)
  }

  /** Resolves when the newest messages are listed. */
  async open({ isReadOut = false } = {}): Promise<void> {
    this.subscribeToUpdates()
    this.addDisposers(this.clearStaleTypingIndicator())
    const messages = this.controller.history.getHistoryMessage({ isCountdown: isReadOut })
    void this.waitForFirstMessages(messages).then(() => this.isClosed || this.loadMembers())
    await messages
    // A slow service sends the rest later. The newest messages of a game may all be without a view, and a list that
    // doesn't grow asks for no more.
    const { history, messageList } = this.controller
    const isEmpty = () => messageList.every((message) => bubbleKind(message, true) === 'hidden')
    while (!this.isClosed && !history.noMoreHistory && isEmpty()) await history.getHistoryMessage()
    if (this.isClosed) return
    void this.markReadIfVisible()
    this.addDisposers(this.scrollToNewMessages())
  }

  /** All of the story, or just what was said last. */
  protected override get listedMessages(): readonly GroupChatMessageModel[] {
    const { isCompactMode, messageList } = this.controller
    if (!isCompactMode) return messageList
    const newest: GroupChatMessageModel[] = []
    for (const message of messageList) {
      if (bubbleKind(message, true) !== 'hidden') newest.push(message)
      if (newest.length === 2) break
    }
    return newest
  }

  /** Older pages leave the reader where they are. */
  private scrollToNewMessages(): () => void {
    return reaction(
      () => this.controller.messageList[0]?.key,
      () => this.scroller.scrollToNewest(),
    )
  }

  private clearStaleTypingIndicator(): () => void {
    const { incoming } = this.controller
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = reaction(
      () => [incoming.gameThinkingState, incoming.typingSince],
      ([state]) => {
        clearTimeout(timer)
        if (state === 0) return
        timer = setTimeout(() => {
          runInAction(() => {
            incoming.gameThinkingState = 0
          })
        }, typingTimeout)
      },
      { equals: compareStructural },
    )
    return () => {
      clearTimeout(timer)
      stop()
    }
  }
}
