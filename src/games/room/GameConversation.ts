import { reaction, runInAction } from 'mobx'
import { bubbleKind } from '../../chat/bubbles/bubbleKind'
import { GroupGameInputController } from '../../chat/composer/game/GroupGameInputController'
import { GroupChatMessageController } from '../../chat/controller/GroupChatMessageController'
import type { Conversation, GameActions } from '../../chat/screen/Conversation'
import { MessageScroll } from '../../chat/screen/list/MessageScroll'
import { MessageSections } from '../../chat/screen/list/MessageSections'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { GroupInfoEvent } from '../../core/events/GroupInfoEvent'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { AgoraLogic } from '../../im/AgoraLogic'
import type { GroupChat } from '../../model/group/GroupChat'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'
import { whenKeyboardMoves } from '../../ui/widgets/whenKeyboardMoves'

/** Somebody who has been composing for so long has given up. */
const patience = 10_000

/** What is told and answered in a game. */
export class GameConversation implements Conversation {
  readonly isGameRoom = true
  readonly ownAvatarUrl = locator.find(StorageService).getUserInfoData().avatarUrl ?? ''
  readonly controller: GroupChatMessageController
  readonly composer: GroupGameInputController
  readonly sections: MessageSections
  readonly scroll: MessageScroll
  private endings: (() => void)[] = []

  constructor(
    readonly group: GroupChat,
    readonly game: GameActions,
  ) {
    this.controller = new GroupChatMessageController(group, { isGameRoom: true })
    this.composer = new GroupGameInputController(this.controller)
    this.sections = new MessageSections(() => this.shownMessages)
    this.scroll = new MessageScroll(this.controller, this.sections)
    this.controller.scrollTo = (message) => this.scrollToMessage(message)
  }

  get userId(): string {
    return this.controller.currentUserId
  }

  scrollToMessage(message: GroupChatMessageModel): Promise<void> {
    return this.scroll.toMessage(message)
  }

  scrollToNewest(): void {
    this.scroll.toNewest()
  }

  /** Resolves when the newest messages are listed. */
  async open({ isReadOut = false } = {}): Promise<void> {
    const { controller, composer } = this
    const { imGroupId } = this.group
    controller.onInit()
    composer.onInit()
    const key = crypto.randomUUID()
    const agora = locator.maybeFind(AgoraLogic)
    agora?.addAgoraConnectedListener(key, () => void controller.history.goOn())
    const readWhatIsSeen = () => {
      if (appLifecycle.state === 'resumed') agora?.markArrivedRead(imGroupId)
    }
    this.endings = [
      () => agora?.removeAgoraConnectedListener(key),
      eventBus.on(GroupInfoEvent, ({ refreshMembers, memberLeft }) => {
        if (refreshMembers || memberLeft) void controller.members.getGroupMembers()
      }),
      eventBus.on(AgoraMessageEvent, ({ message }) => {
        if (message.conversationId === imGroupId) readWhatIsSeen()
      }),
      appLifecycle.observe(readWhatIsSeen),
      whenKeyboardMoves((isShown) => {
        if (isShown) this.scroll.toNewest({ isAnimated: false })
        else composer.keyboardHidden()
      }),
      this.forgetWhoIsSilent(),
      () => composer.onClose(),
      () => controller.onClose(),
      () => void agora?.refreshUnread(imGroupId),
    ]
    void controller.members.getGroupMembers()
    await controller.history.getHistoryMessage({ isCountdown: isReadOut })
    void agora?.setRead(imGroupId)
    this.endings.push(this.followNewest())
  }

  close(): void {
    for (const end of this.endings) end()
  }

  /** All of the story, or just what was said last. */
  private get shownMessages(): readonly GroupChatMessageModel[] {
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
      () => receiving.gameThinkingState,
      (state) => {
        clearTimeout(timer)
        if (state === 0) return
        timer = setTimeout(() => {
          runInAction(() => {
            receiving.gameThinkingState = 0
          })
        }, patience)
      },
    )
    return () => {
      clearTimeout(timer)
      stop()
    }
  }
}
