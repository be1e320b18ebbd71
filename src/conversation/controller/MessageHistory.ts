import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import type { GameAigcGeneratedModel } from '../../model/game/GameAigcGeneratedModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupMessaging, messagesPerScreen } from '../../model/message/GroupMessaging'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage, ImPage } from '../../platform/im/ImClient'
import { nextPaint } from '../../ui/screen/nextPaint'
import { MessageLikeController } from '../reactions/MessageLikeController'
import type { SharedConversationState } from './SharedConversationState'

/** Loads older messages, page by page. Resends those that haven't been sent yet. */
export class MessageHistory {
  /**
   * Whether there are messages before the oldest listed one. `outOfReach` if none are stored on this device and the
   * messaging service can't be reached.
   */
  olderMessagesStatus: 'unknown' | 'more' | 'outOfReach' | 'nothing' = 'unknown'
  isLoadingHistory = false
  /** Unread images and videos that were generated for a game, from the page loaded last. */
  gameMultimodalMessages: readonly GameAigcGeneratedModel[] = []

  /** Messages that `showPrefetched` listed before the conversation was opened. */
  private prerenderedMessages: readonly ImMessage[] = []
  private cursor: string | undefined
  private pendingLoad: Promise<void> | undefined
  /** Edited messages that aren't listed yet, by id. They replace the older version when its page is loaded. */
  private readonly deferredEdits = new Map<string, ImMessage>()

  constructor(private readonly conversation: SharedConversationState) {
    makeObservable(this, {
      olderMessagesStatus: observable,
      isLoadingHistory: observable,
      gameMultimodalMessages: observableRef,
    })
  }

  /** True if no older messages exist or can be loaded at the moment. */
  get noMoreHistory(): boolean {
    return this.olderMessagesStatus === 'nothing' || this.olderMessagesStatus === 'outOfReach'
  }

  /** True if the conversation has more messages than are listed, or probably has. */
  get isPartiallyLoaded(): boolean {
    return (
      this.olderMessagesStatus === 'more' ||
      this.olderMessagesStatus === 'outOfReach' ||
      this.prerenderedMessages.length === messagesPerScreen
    )
  }

  /**
   * Loads and lists the next page of older messages. With `isCountdown`, for a game that was just opened, they are then
   * read aloud.
   */
  getHistoryMessage({ isCountdown = false } = {}): Promise<void> {
    this.pendingLoad ??= this.loadPage(isCountdown)
    return this.pendingLoad
  }

  /** Loads the next page if the last attempt failed because the messaging service was unreachable. */
  async retryIfUnreachable(): Promise<void> {
    await this.pendingLoad
    if (this.olderMessagesStatus === 'outOfReach') await this.getHistoryMessage()
  }

  /**
   * Stores an edit of a message that isn't listed yet, to be applied with its page. Returns false if no older page can
   * contain the message.
   */
  deferEdit(message: ImMessage): boolean {
    const oldestOrder = this.conversation.list.messages.at(-1)?.imOrder
    const isInLoadedRange = oldestOrder !== undefined && message.order >= oldestOrder
    if (this.olderMessagesStatus === 'nothing' || isInLoadedRange) return false
    this.deferredEdits.set(message.id, message)
    return true
  }

  /** True once the first page has been requested, which happens when the conversation is opened. */
  get hasStartedLoading(): boolean {
    return this.pendingLoad !== undefined || this.olderMessagesStatus !== 'unknown'
  }

  /**
   * Lists a screenful of locally stored messages before the conversation is opened. The first page then updates them.
   */
  showPrefetched(items: readonly ImMessage[]): void {
    if (this.hasStartedLoading) return
    this.prerenderedMessages = items
    this.addMessages(items)
  }

  /** Lists messages (newest first) without the side effects of loading a page. */
  addMessages(items: readonly ImMessage[]): void {
    const messages = this.toModels(items)
    runInAction(() => this.conversation.list.addPage(messages))
  }

  private async loadPage(isCountdown: boolean): Promise<void> {
    const { group, list, voiceAutoplay } = this.conversation
    const { imGroupId } = group
    const isFirstPage = this.cursor === undefined
    if (isCountdown) voiceAutoplay.holdNewMessages()
    runInAction(() => {
      this.isLoadingHistory = true
    })
    const page = await this.fetchPage(this.cursor)
    const { items, cursor } = page ?? { items: [], cursor: this.cursor }
    // On the last page, the cursor may be missing or one of these texts.
    const hasCursor = !['', 'undefined', 'null'].includes(cursor ?? '')
    this.cursor = hasCursor ? cursor : undefined
    this.removeOutdated(items)
    if (isFirstPage && !isCountdown && items.length > messagesPerScreen) {
      // Render one screenful first. Rendering the whole page at once would delay the newest messages.
      runInAction(() => {
        this.olderMessagesStatus = 'more'
        this.addMessages(items.slice(0, messagesPerScreen))
      })
      await nextPaint()
    }
    const messages = this.toModels(items)
    // Reset this first: a list that these messages don't fill requests the next page as soon as they are added.
    this.pendingLoad = undefined
    runInAction(() => {
      this.isLoadingHistory = false
      this.olderMessagesStatus = !page ? 'outOfReach' : this.cursor ? 'more' : 'nothing'
      list.addPage(messages)
      this.gameMultimodalMessages = getUnreadMedia(items)
    })
    this.retrySendMessage(items)
    if (isCountdown) void voiceAutoplay.playHistory(messages)
    if (!isFirstPage) return
    for (const message of messages) voiceAutoplay.attachIntroductionVoice(message)
    await nextPaint()
    void MessageLikeController.instance.syncGroupVotes(imGroupId)
  }

  /** Removes prefetched messages that were deleted or edited before the conversation started listening for changes. */
  private removeOutdated(page: readonly ImMessage[]): void {
    const { list } = this.conversation
    const currentItems = new Map(page.map((item) => [item.id, item]))
    const isOutdated = ({ id, revision, status }: ImMessage) =>
      currentItems.get(id)?.revision !== revision || currentItems.get(id)?.status !== status
    runInAction(() => {
      for (const { id } of this.prerenderedMessages.filter(isOutdated)) {
        const message = list.find(id)
        if (message) list.remove(message)
      }
    })
    this.prerenderedMessages = []
  }

  private async fetchPage(cursor: string | undefined): Promise<ImPage<ImMessage> | undefined> {
    try {
      const { imGroupId } = this.conversation.group
      return await locator.maybeFind(GroupMessaging)?.fetchHistoryMessages(cursor, imGroupId)
    } catch (error) {
      inAppLogUtil.logError(`agora: Failed to load older messages: ${error}`)
      return undefined
    }
  }

  /** Parses a page, newest first, and skips messages that are already listed, recalled or not meant to be shown. */
  private toModels(items: readonly ImMessage[]): GroupChatMessageModel[] {
    const { list, members, taskStatusTracker } = this.conversation
    const page = new Map<string, GroupChatMessageModel>()
    for (const item of items) {
      if (list.find(item.id) || list.isRecalled(item.id)) continue
      const message = parseMessage(this.deferredEdits.get(item.id) ?? item)
      this.deferredEdits.delete(item.id)
      if (!message || !this.shouldShow(message)) continue
      const id = message.id ?? item.id
      if (!page.has(id)) page.set(id, message)
    }
    const messages = [...page.values()]
    for (const message of messages) {
      members.applySenderName(message)
      taskStatusTracker.track(message)
      MessageLikeController.instance.applyPendingReaction(message)
      this.conversation.markLatestGameMessage(message, true)
    }
    return messages
  }

  /** Returns false for messages that aren't listed. Applies loading signals to the message they are about. */
  private shouldShow(message: GroupChatMessageModel): boolean {
    const { list } = this.conversation
    if (message.isLoadingSignal) {
      list.setLoadingStatus(message)
      return false
    }
    if (message.notification_type === 'invite_message') return false
    return !list.find(message.id)
  }

  private retrySendMessage(items: readonly ImMessage[]): void {
    for (const item of items) {
      if (item.status !== 'success') locator.maybeFind(GroupMessaging)?.resendMessage(item)
    }
  }
}

function getUnreadMedia(items: readonly ImMessage[]): GameAigcGeneratedModel[] {
  return items.flatMap((item) => {
    const message = item.isRead ? undefined : parseMessage(item)
    const isGeneratedMedia = message?.game_event_dict?.event_key === 'game_aigc_generated'
    return (isGeneratedMedia && message.output_params) || []
  })
}
