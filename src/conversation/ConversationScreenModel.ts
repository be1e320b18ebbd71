import { createDebouncer } from '../core/createDebouncer'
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
import { MessageChunks } from './list/MessageChunks'
import { MessageScroller } from './list/MessageScroller'
import { markReadWhileVisible } from './markReadWhileVisible'

/** How long opening waits for the first messages, in ms. The page has slid in by then. */
const firstMessagesTimeout = 300

/** Screen logic shared by chats and games, from opening a conversation to closing it. */
export abstract class ConversationScreenModel<Composer extends MessageInputController>
  implements Conversation
{
  abstract readonly isGameRoom: boolean
  readonly ownAvatarUrl = locator.find(StorageService).getUserInfoData().avatarUrl ?? ''
  readonly chunks: MessageChunks
  readonly scroller: MessageScroller
  protected isClosed = true
  private disposers: (() => void)[] = []

  constructor(
    readonly group: GroupChat,
    readonly controller: GroupChatMessageController,
    readonly composer: Composer,
    protected readonly page: RouteEntry | undefined,
  ) {
    this.chunks = new MessageChunks(() => this.listedMessages)
    this.scroller = new MessageScroller(controller, this.chunks)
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
    for (const dispose of this.disposers.splice(0)) dispose()
  }

  protected get listedMessages(): readonly GroupChatMessageModel[] {
    return this.controller.messageList
  }

  /** Undefined if the conversation was opened before the app signed in to the messaging service. */
  protected get agora(): AgoraLogic | undefined {
    return locator.maybeFind(AgoraLogic)
  }

  protected loadMembers(): void {
    void this.controller.members.getGroupMembers()
  }

  /**
   * Lets the newest messages render before everything else is loaded. Waits no longer than the page transition, in case
   * they have to be fetched from the messaging service.
   */
  protected async waitForFirstMessages(messages: Promise<void>): Promise<void> {
    await withTimeout(firstMessagesTimeout, messages)
  }

  protected handleReconnect(): void {
    this.controller.handleReconnect()
  }

  /** Runs these functions on `close`, in the order they were added. */
  protected addDisposers(...disposers: (() => void)[]): void {
    this.disposers.push(...disposers)
  }

  /** Starts listening for new messages, member changes and reconnects, until `close`. */
  protected subscribeToUpdates(): void {
    const { composer, controller, group, page } = this
    this.isClosed = false
    group.openPages.add(page)
    controller.onInit()
    composer.onInit()
    const memberReload = createDebouncer(() => this.loadMembers())
    const key = crypto.randomUUID()
    this.agora?.addAgoraConnectedListener(key, () => this.handleReconnect())
    this.addDisposers(
      () => group.openPages.delete(page),
      () => this.agora?.removeAgoraConnectedListener(key),
      memberReload.cancel,
      eventBus.on(GroupInfoEvent, ({ conversationId, refreshMembers, memberLeft }) => {
        const concernsGroup = conversationId === undefined || conversationId === group.imGroupId
        if (concernsGroup && (refreshMembers || memberLeft)) memberReload.schedule()
      }),
      onKeyboardToggle((isShown) => {
        if (!isShown) composer.handleKeyboardHidden()
        // Typing on a page on top must not scroll this conversation.
        else if (navigator.top === page) this.scroller.handleKeyboardShown()
      }),
      () => composer.onClose(),
      () => controller.onClose(),
      markReadWhileVisible(group),
    )
  }

  /**
   * Marks the messages as read, unless the conversation is covered or the app is in the background. Call once the
   * newest ones are listed.
   */
  protected async markReadIfVisible(): Promise<void> {
    if (!this.isClosed && this.group.isVisible) await this.agora?.markStoredRead(this.group.imGroupId)
  }
}
