import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { navigator, type RouteEntry } from '../core/navigator/Navigator'
import { onceQuiet } from '../core/onceQuiet'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { within } from '../platform/within'
import { whenKeyboardMoves } from '../ui/screen/whenKeyboardMoves'
import type { Conversation } from './Conversation'
import type { MessageInputController } from './composer/MessageInputController'
import type { GroupChatMessageController } from './controller/GroupChatMessageController'
import { MessageScroll } from './list/MessageScroll'
import { MessageSections } from './list/MessageSections'
import { readWhatIsSeen } from './readWhatIsSeen'

/** In milliseconds; the page has slid in by then. */
const patience = 300

/** What is the same in the conversation of a group and in that of a game, from its first message to its end. */
export abstract class OpenConversation<Composer extends MessageInputController> implements Conversation {
  abstract readonly isGameRoom: boolean
  readonly ownAvatarUrl = locator.find(StorageService).getUserInfoData().avatarUrl ?? ''
  readonly sections: MessageSections
  readonly scroll: MessageScroll
  protected isClosed = true
  private endings: (() => void)[] = []

  constructor(
    readonly group: GroupChat,
    readonly controller: GroupChatMessageController,
    readonly composer: Composer,
    protected readonly page: RouteEntry | undefined,
  ) {
    this.sections = new MessageSections(() => this.shownMessages)
    this.scroll = new MessageScroll(controller, this.sections)
    controller.scrollTo = (message) => this.scrollToMessage(message)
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

  close(): void {
    this.isClosed = true
    for (const end of this.endings.splice(0)) end()
  }

  protected get shownMessages(): readonly GroupChatMessageModel[] {
    return this.controller.messageList
  }

  /** The user may have come here before there is a connection to the messaging service. */
  protected get agora(): AgoraLogic | undefined {
    return locator.maybeFind(AgoraLogic)
  }

  protected loadMembers(): void {
    void this.controller.members.getGroupMembers()
  }

  /**
   * The newest messages come first: the rest would keep the phone from drawing them. Where the phone has none yet, the
   * rest doesn't wait for the service.
   */
  protected async letThemShow(messages: Promise<void>): Promise<void> {
    await within(patience, messages)
  }

  /** There is a connection again. */
  protected reconnected(): void {
    this.controller.reconnected()
  }

  /** Closing does this too, in the order in which it was asked for. */
  protected atTheEnd(...endings: (() => void)[]): void {
    this.endings.push(...endings)
  }

  /** Takes in what is said from now on. */
  protected follow(): void {
    const { composer, controller, group, page } = this
    this.isClosed = false
    group.pages.add(page)
    controller.onInit()
    composer.onInit()
    const membersChanged = onceQuiet(() => this.loadMembers())
    const key = crypto.randomUUID()
    this.agora?.addAgoraConnectedListener(key, () => this.reconnected())
    this.atTheEnd(
      () => group.pages.delete(page),
      () => this.agora?.removeAgoraConnectedListener(key),
      membersChanged.cancel,
      eventBus.on(GroupInfoEvent, ({ conversationId, refreshMembers, memberLeft }) => {
        const isOwn = conversationId === undefined || conversationId === group.imGroupId
        if (isOwn && (refreshMembers || memberLeft)) membersChanged.ask()
      }),
      whenKeyboardMoves((isShown) => {
        if (!isShown) composer.keyboardHidden()
        // What is written on a page above leaves the reader's place alone.
        else if (navigator.top === page) this.scroll.keyboardShown()
      }),
      () => composer.onClose(),
      () => controller.onClose(),
      readWhatIsSeen(group),
    )
  }

  /** The newest messages are listed; while nobody sees them, they stay unread. */
  protected async markListed(): Promise<void> {
    if (!this.isClosed && this.group.isInSight) await this.agora?.setSeen(this.group.imGroupId)
  }
}
