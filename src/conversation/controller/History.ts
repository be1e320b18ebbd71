import { makeObservable, observable, observableRef, runInAction } from 'mobx'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { locator } from '../../core/ServiceLocator'
import type { GameAigcGeneratedModel } from '../../model/game/GameAigcGeneratedModel'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupMessaging, screenful } from '../../model/message/GroupMessaging'
import { readMessage } from '../../model/message/readMessage'
import type { ImMessage, ImPage } from '../../platform/im/ImClient'
import { painted } from '../../ui/screen/painted'
import { MessageLikeController } from '../reactions/MessageLikeController'
import type { ConversationParts } from './ConversationParts'

/** What was said before, page by page. */
export class History {
  /** What lies before the oldest message that is listed; out of reach when this phone doesn't have it, nor the service. */
  earlier: 'unknown' | 'more' | 'outOfReach' | 'nothing' = 'unknown'
  isLoadingHistory = false
  /** Pictures and films in the last page that were made for a game and not seen yet. */
  gameMultimodalMessages: readonly GameAigcGeneratedModel[] = []

  /** Listed before the conversation was opened. */
  private prepared: readonly ImMessage[] = []
  private cursor: string | undefined
  private loading: Promise<void> | undefined
  /** What has become of messages of which an older copy may be on its way. */
  private readonly changes = new Map<string, ImMessage>()

  constructor(private readonly conversation: ConversationParts) {
    makeObservable(this, {
      earlier: observable,
      isLoadingHistory: observable,
      gameMultimodalMessages: observableRef,
    })
  }

  /** There is nothing to be had before the oldest message. */
  get noMoreHistory(): boolean {
    return this.earlier === 'nothing' || this.earlier === 'outOfReach'
  }

  /** Older messages than those listed are still to come. */
  get isListedInPart(): boolean {
    return this.earlier === 'more' || this.earlier === 'outOfReach' || this.prepared.length === screenful
  }

  /** Lists the next older page. A game that is opened (`isCountdown`) then reads its messages out. */
  getHistoryMessage({ isCountdown = false } = {}): Promise<void> {
    this.loading ??= this.load(isCountdown)
    return this.loading
  }

  /** Tries again where the service could not be asked; there may be a connection now. */
  async goOn(): Promise<void> {
    await this.loading
    if (this.earlier === 'outOfReach') await this.getHistoryMessage()
  }

  /** Keeps the change of a message that a later page will bring until then. False when no page will. */
  defer(message: ImMessage): boolean {
    const oldest = this.conversation.list.messages.at(-1)?.imOrder
    if (this.earlier === 'nothing' || (oldest !== undefined && message.order >= oldest)) return false
    this.changes.set(message.id, message)
    return true
  }

  /** Somebody has asked for the newest messages, as whoever opens the conversation does. */
  get hasBegun(): boolean {
    return this.loading !== undefined || this.earlier !== 'unknown'
  }

  /** Lists what fills the screen of a conversation that is about to be opened. Its first page brings that up to date. */
  prepare(items: readonly ImMessage[]): void {
    if (this.hasBegun) return
    this.prepared = items
    this.list(items)
  }

  /** Lists messages, the newest first, without anything that comes of reading them. */
  list(items: readonly ImMessage[]): void {
    const messages = this.read(items)
    runInAction(() => this.conversation.list.addPage(messages))
  }

  private async load(isCountdown: boolean): Promise<void> {
    const { group, list, voices } = this.conversation
    const { imGroupId } = group
    const isFirst = this.cursor === undefined
    if (isCountdown) voices.wait()
    runInAction(() => {
      this.isLoadingHistory = true
    })
    const page = await this.fetch(this.cursor)
    const { items, cursor } = page ?? { items: [], cursor: this.cursor }
    this.cursor = ['', 'undefined', 'null'].includes(cursor ?? '') ? undefined : cursor
    this.removeOutdated(items)
    if (isFirst && !isCountdown && items.length > screenful) {
      // More would keep the phone from showing them.
      runInAction(() => {
        this.earlier = 'more'
        this.list(items.slice(0, screenful))
      })
      await painted()
    }
    const messages = this.read(items)
    // The list asks for more at once when these don't fill it.
    this.loading = undefined
    runInAction(() => {
      this.isLoadingHistory = false
      this.earlier = !page ? 'outOfReach' : this.cursor ? 'more' : 'nothing'
      list.addPage(messages)
      this.gameMultimodalMessages = unseenMedia(items)
    })
    this.retrySendMessage(items)
    if (isCountdown) void voices.tell(messages)
    if (!isFirst) return
    for (const message of messages) voices.shareIntroduction(message)
    await painted()
    void MessageLikeController.instance.syncGroupVotes(imGroupId)
  }

  /** Whatever went or changed before the conversation was open was not announced here. */
  private removeOutdated(page: readonly ImMessage[]): void {
    const { list } = this.conversation
    const present = new Map(page.map((item) => [item.id, item]))
    const isOutdated = ({ id, revision, status }: ImMessage) =>
      present.get(id)?.revision !== revision || present.get(id)?.status !== status
    runInAction(() => {
      for (const { id } of this.prepared.filter(isOutdated)) {
        const message = list.find(id)
        if (message) list.remove(message)
      }
    })
    this.prepared = []
  }

  private async fetch(cursor: string | undefined): Promise<ImPage<ImMessage> | undefined> {
    try {
      const { imGroupId } = this.conversation.group
      return await locator.maybeFind(GroupMessaging)?.fetchHistoryMessages(cursor, imGroupId)
    } catch (error) {
      inAppLogUtil.logError(`agora: Earlier messages can't be had: ${error}`)
      return undefined
    }
  }

  /** Newest first, as they come. */
  private read(items: readonly ImMessage[]): GroupChatMessageModel[] {
    const { list, members, products } = this.conversation
    const page = new Map<string, GroupChatMessageModel>()
    for (const item of items) {
      if (list.find(item.id) || list.isRecalled(item.id)) continue
      const message = readMessage(this.changes.get(item.id) ?? item)
      this.changes.delete(item.id)
      if (!message || !this.isShown(message)) continue
      const id = message.id ?? item.id
      if (!page.has(id)) page.set(id, message)
    }
    const messages = [...page.values()]
    for (const message of messages) {
      members.name(message)
      products.take(message)
      MessageLikeController.instance.showUnsent(message)
      this.conversation.markLatest(message, true)
    }
    return messages
  }

  private isShown(message: GroupChatMessageModel): boolean {
    const { list } = this.conversation
    if (message.isSign) {
      list.markLoading(message)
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
    const message = item.isRead ? undefined : readMessage(item)
    const isMedium = message?.game_event_dict?.event_key === 'game_aigc_generated'
    return (isMedium && message.output_params) || []
  })
}
