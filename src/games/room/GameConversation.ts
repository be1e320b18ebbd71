import { compareStructural, reaction, runInAction } from 'mobx'
import { bubbleKind } from '../../conversation/bubbles/bubbleKind'
import type { GameActions } from '../../conversation/Conversation'
import { GroupChatMessageController } from '../../conversation/controller/GroupChatMessageController'
import { OpenConversation } from '../../conversation/OpenConversation'
import type { RouteEntry } from '../../core/navigator/Navigator'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupGameInputController } from '../composer/GroupGameInputController'

/** Somebody who has been composing for so long has given up. */
const patience = 10_000

/** What is told and answered in a game. */
export class GameConversation extends OpenConversation<GroupGameInputController> {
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
    this.follow()
    this.atTheEnd(this.forgetWhoIsSilent())
    const messages = this.controller.history.getHistoryMessage({ isCountdown: isReadOut })
    void this.letThemShow(messages).then(() => this.isClosed || this.loadMembers())
    await messages
    // A slow service sends the rest later. The newest messages of a game may all be without a view, and a list that
    // doesn't grow asks for no more.
    const { history, messageList } = this.controller
    const isEmpty = () => messageList.every((message) => bubbleKind(message, true) === 'hidden')
    while (!this.isClosed && !history.noMoreHistory && isEmpty()) await history.getHistoryMessage()
    if (this.isClosed) return
    void this.markListed()
    this.atTheEnd(this.followNewest())
  }

  /** All of the story, or just what was said last. */
  protected override get shownMessages(): readonly GroupChatMessageModel[] {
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
  private followNewest(): () => void {
    return reaction(
      () => this.controller.messageList[0]?.key,
      () => this.scroll.toNewest(),
    )
  }

  private forgetWhoIsSilent(): () => void {
    const { receiving } = this.controller
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = reaction(
      () => [receiving.gameThinkingState, receiving.composingSince],
      ([state]) => {
        clearTimeout(timer)
        if (state === 0) return
        timer = setTimeout(() => {
          runInAction(() => {
            receiving.gameThinkingState = 0
          })
        }, patience)
      },
      { equals: compareStructural },
    )
    return () => {
      clearTimeout(timer)
      stop()
    }
  }
}
