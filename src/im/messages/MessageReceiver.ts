import { runInAction } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { wasSpokenInCall } from '../../model/call/wasSpokenInCall'
import type { GroupChat } from '../../model/group/GroupChat'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { isSignal } from '../../platform/im/protocol'
import type { GroupCacheWriter } from '../cache/GroupCacheWriter'
import type { GroupConversations } from '../store/GroupConversations'
import { storedGroups } from '../storedGroups'
import { applyNoticeToGroup } from './applyNoticeToGroup'

/** As many at once as leave the screen its time. */
const batchSize = 100

/** What has happened in a group doesn't wait for anybody, but for pictures and films of a game. */
const countsAsUnread = ({ body, notification_type, sender_user }: GroupChatMessageModel) =>
  sender_user !== undefined && (body.kind !== 'notice' || notification_type === 'game_aigc_generated')

/** What is said in a call has to be understood first, and comes as a message so much later at most. */
const maxTranscriptionDelay = 2500

/** By the user, who is in the group's call or has just left it. */
const wasHeardInCall = (message: GroupChatMessageModel, { isInCall, leftCallAt }: GroupChat) =>
  isInCall
    ? wasSpokenInCall(message)
    : message.inputType === 1 && Date.now() - leftCallAt < maxTranscriptionDelay

/**
 * Takes in the messages that arrive, in their order: announces each, and brings their groups up to date once for all
 * that came together.
 */
export class MessageReceiver {
  private buffer: ImMessage[] = []
  private readonly changedGroups = new Set<ImGroupId>()
  private isRunning = false

  constructor(
    private readonly groups: GroupConversations,
    private readonly cache: GroupCacheWriter,
  ) {}

  async receive(messages: readonly ImMessage[]): Promise<void> {
    this.buffer.push(...messages)
    if (this.isRunning) return
    this.isRunning = true
    while (this.buffer.length > 0) {
      try {
        await this.processBatch(this.buffer.splice(0, batchSize))
        if (this.buffer.length > 0) await new Promise((resolve) => setTimeout(resolve))
        // What was left may have been taken back meanwhile.
        if (this.buffer.length === 0) await this.refreshChangedGroups()
      } catch (error) {
        inAppLogUtil.logError(`agora: ${error}`)
      }
    }
    this.isRunning = false
  }

  /** They were taken back, perhaps before their turn has come. */
  dropRecalled(recalled: readonly ImMessage[]): void {
    this.buffer = this.buffer.filter((message) => !recalled.some(({ id }) => id === message.id))
  }

  private async processBatch(batch: readonly ImMessage[]): Promise<void> {
    for (const message of batch) eventBus.fire(new AgoraMessageEvent(message))
    const news = batch
      .filter(({ body }) => !isSignal(body.event))
      .map((message) => ({ ...message, model: parseMessage(message) }))
    // First of all: the phone may stop the app at any time.
    for (const imGroupId of new Set(news.map(({ conversationId }) => conversationId)))
      storedGroups.removeDeleteConversationId(imGroupId)

    const read = new Map<ImGroupId, string[]>()
    for (const { conversationId, id, isRead, model } of news) {
      const isToBeMarked =
        !model || !countsAsUnread(model) || wasHeardInCall(model, this.groups.getGroup(conversationId))
      if (!isRead && isToBeMarked) read.set(conversationId, [...(read.get(conversationId) ?? []), id])
    }
    for (const [imGroupId, ids] of read) await this.groups.client.markRead(imGroupId, ids)
    runInAction(() => {
      for (const { conversationId, isRead, model } of news) {
        if (!isRead && model?.mentionMe) this.groups.getGroup(conversationId).hasUnreadMention = true
      }
    })
    for (const { conversationId, model } of news) {
      this.changedGroups.add(conversationId)
      if (model) applyNoticeToGroup(model, this.groups.getGroup(conversationId), this.groups)
    }
  }

  private async refreshChangedGroups(): Promise<void> {
    const imGroupIds = [...this.changedGroups]
    this.changedGroups.clear()
    for (const imGroupId of imGroupIds) this.cache.scheduleWrite(imGroupId)
    await this.groups.getNewGroupInfo(...imGroupIds)
  }
}
