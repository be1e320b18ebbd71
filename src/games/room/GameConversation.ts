import { compareStructural, reaction, runInAction } from 'mobx'
import { bubbleKind } from '../../conversation/bubbles/bubbleKind'
import type { GameActions } from '../../conversation/Conversation'
import { ConversationScreenModel } from '../../conversation/ConversationScreenModel'
import { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import type { RouteEntry } from '../../core/navigator/Navigator'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupGameInputController } from '../composer/GroupGameInputController'

/** Time after which a typing indicator disappears if it isn't renewed, in ms. */
const typingTimeout = 10_000

/** The conversation of an open game. */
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

  /** Resolves when the newest messages are listed. `isReadAloud` also plays their voices. */
  async open({ isReadAloud = false } = {}): Promise<void> {
    this.subscribeToUpdates()
    this.addDisposers(this.clearStaleTypingIndicator())
    const messages = this.controller.history.getHistoryMessage({ isCountdown: isReadAloud })
    void this.waitForFirstMessages(messages).then(() => this.isClosed || this.loadMembers())
    await messages
    // Load pages until a message is visible. The newest ones may all be hidden, a slow service may send the others
    // later, and an empty list doesn't request more.
    const { history, messageList } = this.controller
    const areAllHidden = () => messageList.every((message) => bubbleKind(message, true) === 'hidden')
    while (!this.isClosed && !history.noMoreHistory && areAllHidden()) await history.getHistoryMessage()
    if (this.isClosed) return
    void this.markReadIfVisible()
    this.addDisposers(this.scrollToNewMessages())
  }

  /** All messages, or only the last two visible ones in focus mode. */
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

  /** Scrolls when a new message arrives, but not when older ones are loaded. */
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
        const isHidden = state === 0
        if (isHidden) return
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
