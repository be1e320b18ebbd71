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

/** What was said before, page by page. */
export class MessageHistory {
  /** What lies before the oldest message that is listed; out of reach when this phone doesn't have it, nor the service. */
  olderMessagesStatus: 'unknown' | 'more' | 'outOfReach' | 'nothing' = 'unknown'
  isLoadingHistory = false
  /** Pictures and films in the last page that were made for a game and not seen yet. */
  gameMultimodalMessages: readonly GameAigcGeneratedModel[] = []

  /** Listed before the conversation was opened. */
  private prerenderedMessages: readonly ImMessage[] = []
  private cursor: string | undefined
  private pendingLoad: Promise<void> | undefined
  /** What has become of messages of which an older copy may be on its way. */
  private readonly deferredEdits = new Map<string, ImMessage>()

  constructor(private readonly conversation: SharedConversationState) {
    makeObservable(this, {
      olderMessagesStatus: observable,
      isLoadingHistory: observable,
      gameMultimodalMessages: observableRef,
    })
  }

  /** There is nothing to be had before the oldest message. */
  get noMoreHistory(): boolean {
    return this.olderMessagesStatus === 'nothing' || this.olderMessagesStatus === 'outOfReach'
  }

  /** Older messages than those listed are still to come. */
  get isPartiallyLoaded(): boolean {
    return (
      this.olderMessagesStatus === 'more' ||
      this.olderMessagesStatus === 'outOfReach' ||
      this.prerenderedMessages.length === messagesPerScreen
    )
  }

  /** Lists the next older page. A game that is opened (`isCountdown`) then reads its messages out. */
  getHistoryMessage({ isCountdown = false } = {}): Promise<void> {
    this.pendingLoad ??= this.loadPage(isCountdown)
    return this.pendingLoad
  }

  /** Tries again where the service could not be asked; there may be a connection now. */
  async retryIfUnreachable(): Promise<void> {
    await this.pendingLoad
    if (this.olderMessagesStatus === 'outOfReach') await this.getHistoryMessage()
  }

  /** Keeps the change of a message that a later page will bring until then. False when no page will. */
  deferEdit(message: ImMessage): boolean {
    const oldest = this.conversation.list.messages.at(-1)?.imOrder
    if (this.olderMessagesStatus === 'nothing' || (oldest !== undefined && message.order >= oldest))
      return false
    this.deferredEdits.set(message.id, message)
    return true
  }

  /** Somebody has asked for the newest messages, as whoever opens the conversation does. */
  get hasStartedLoading(): boolean {
    return this.pendingLoad !== undefined || this.olderMessagesStatus !== 'unknown'
  }

  /** Lists what fills the screen of a conversation that is about to be opened. Its first page brings that up to date. */
  showPrefetched(items: readonly ImMessage[]): void {
    if (this.hasStartedLoading) return
    this.prerenderedMessages = items
    this.addMessages(items)
  }

  /** Lists messages, the newest first, without anything that comes of reading them. */
  addMessages(items: readonly ImMessage[]): void {
    const messages = this.toModels(items)
    runInAction(() => this.conversation.list.addPage(messages))
  }

  private async loadPage(isCountdown: boolean): Promise<void> {
    const { group, list, gameVoices } = this.conversation
    const { imGroupId } = group
    const isFirst = this.cursor === undefined
    if (isCountdown) gameVoices.holdNewMessages()
    runInAction(() => {
      this.isLoadingHistory = true
    })
    const page = await this.fetchPage(this.cursor)
    const { items, cursor } = page ?? { items: [], cursor: this.cursor }
    this.cursor = ['', 'undefined', 'null'].includes(cursor ?? '') ? undefined : cursor
    this.removeOutdated(items)
    if (isFirst && !isCountdown && items.length > messagesPerScreen) {
      // More would keep the phone from showing them.
      runInAction(() => {
        this.olderMessagesStatus = 'more'
        this.addMessages(items.slice(0, messagesPerScreen))
      })
      await nextPaint()
    }
    const messages = this.toModels(items)
    // The list asks for more at once when these don't fill it.
    this.pendingLoad = undefined
    runInAction(() => {
      this.isLoadingHistory = false
      this.olderMessagesStatus = !page ? 'outOfReach' : this.cursor ? 'more' : 'nothing'
      list.addPage(messages)
      this.gameMultimodalMessages = unseenMedia(items)
    })
    this.retrySendMessage(items)
    if (isCountdown) void gameVoices.playHistory(messages)
    if (!isFirst) return
    for (const message of messages) gameVoices.attachIntroductionVoice(message)
    await nextPaint()
    void MessageLikeController.instance.syncGroupVotes(imGroupId)
  }

  /** Whatever went or changed before the conversation was open was not announced here. */
  private removeOutdated(page: readonly ImMessage[]): void {
    const { list } = this.conversation
    const present = new Map(page.map((item) => [item.id, item]))
    const isOutdated = ({ id, revision, status }: ImMessage) =>
      present.get(id)?.revision !== revision || present.get(id)?.status !== status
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
      inAppLogUtil.logError(`agora: Earlier messages can't be had: ${error}`)
      return undefined
    }
  }

  /** Newest first, as they come. */
  private toModels(items: readonly ImMessage[]): GroupChatMessageModel[] {
    const { list, members, productTracker } = this.conversation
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
      productTracker.track(message)
      MessageLikeController.instance.applyPendingReaction(message)
      this.conversation.markLatestGameMessage(message, true)
    }
    return messages
  }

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

function unseenMedia(items: readonly ImMessage[]): GameAigcGeneratedModel[] {
  return items.flatMap((item) => {
    const message = item.isRead ? undefined : parseMessage(item)
    const isMedium = message?.game_event_dict?.event_key === 'game_aigc_generated'
    return (isMedium && message.output_params) || []
  })
}
