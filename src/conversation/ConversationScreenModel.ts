import { debounce } from '../core/debounce'
import { eventBus } from '../core/EventBus'
import { GroupInfoEvent } from '../core/events/GroupInfoEvent'
import { navigator, type RouteEntry } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import type { GroupChat } from '../model/group/GroupChat'
import type { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import { withTimeout } from '../platform/withTimeout'
import { onKeyboardToggle } from '../ui/screen/onKeyboardToggle'
import type { Conversation } from './Conversation'
import type { MessageInputController } from './composer/MessageInputController'
import type { GroupChatMessageController } from './controller/GroupChatMessageController'
import { MessageScroller } from './list/MessageScroller'
import { MessageSections } from './list/MessageSections'
import { markReadWhileVisible } from './markReadWhileVisible'

/** In milliseconds; the page has slid in by then. */
const pageTransitionTimeout = 300

/** What is the same in the conversation of a group and in that of a game, from its first message to its end. */
export abstract class ConversationScreenModel<Composer extends MessageInputController>
  implements Conversation
{
  abstract readonly isGameRoom: boolean
  readonly ownAvatarUrl = locator.find(StorageService).getUserInfoData().avatarUrl ?? ''
  readonly sections: MessageSections
  readonly scroller: MessageScroller
  protected isClosed = true
  private disposers: (() => void)[] = []

  constructor(
    readonly group: GroupChat,
    readonly controller: GroupChatMessageController,
    readonly composer: Composer,
    protected readonly page: RouteEntry | undefined,
  ) {
    this.sections = new MessageSections(() => this.listedMessages)
    this.scroller = new MessageScroller(controller, this.sections)
    controller.scrollTo = (message) => this.scrollToMessage(message)
  }

  get userId(): string {
    return this.controller.currentUserId
  }

  scrollToMessage(message: GroupChatMessageModel): Promise<void> {
    return this.scroller.scrollToMessage(message)
  }

  scrollToNewest(): void {
    this.scroller.scrollToNewest()
  }

  close(): void {
    this.isClosed = true
    for (const end of this.disposers.splice(0)) end()
  }

  protected get listedMessages(): readonly GroupChatMessageModel[] {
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
  protected async waitForFirstMessages(messages: Promise<void>): Promise<void> {
    await withTimeout(pageTransitionTimeout, messages)
  }

  /** There is a connection again. */
  protected handleReconnect(): void {
    this.controller.handleReconnect()
  }

  /** Closing does this too, in the order in which it was asked for. */
  protected addDisposers(...endings: (() => void)[]): void {
    this.disposers.push(...endings)
  }

  /** Takes in what is said from now on. */
  protected subscribeToUpdates(): void {
    const { composer, controller, group, page } = this
    this.isClosed = false
    group.openPages.add(page)
    controller.onInit()
    composer.onInit()
    const membersChanged = debounce(() => this.loadMembers())
    const key = crypto.randomUUID()
    this.agora?.addAgoraConnectedListener(key, () => this.handleReconnect())
    this.addDisposers(
      () => group.openPages.delete(page),
      () => this.agora?.removeAgoraConnectedListener(key),
      membersChanged.cancel,
      eventBus.on(GroupInfoEvent, ({ conversationId, refreshMembers, memberLeft }) => {
        const isOwn = conversationId === undefined || conversationId === group.imGroupId
        if (isOwn && (refreshMembers || memberLeft)) membersChanged.ask()
      }),
      onKeyboardToggle((isShown) => {
        if (!isShown) composer.handleKeyboardHidden()
        // What is written on a page above leaves the reader's place alone.
        else if (navigator.top === page) this.scroller.handleKeyboardShown()
      }),
      () => composer.onClose(),
      () => controller.onClose(),
      markReadWhileVisible(group),
    )
  }

  /** The newest messages are listed; while nobody sees them, they stay unread. */
  protected async markReadIfVisible(): Promise<void> {
    if (!this.isClosed && this.group.isVisible) await this.agora?.setSeen(this.group.imGroupId)
  }
}
