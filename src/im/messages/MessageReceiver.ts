import { runInAction } from 'mobx'
import { eventBus } from '../../core/EventBus'
import { AgoraMessageEvent } from '../../core/events/AgoraMessageEvent'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { wasSpokenInCall } from '../../model/call/wasSpokenInCall'
import type { GroupChat } from '../../model/group/GroupChat'
import type { ImGroupId } from '../../model/group/ids'
import { callSpeechInputType } from '../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { parseMessage } from '../../model/message/parseMessage'
import type { ImMessage } from '../../platform/im/ImClient'
import { isEphemeralEvent } from '../../platform/im/protocol'
import type { GroupCacheWriter } from '../cache/GroupCacheWriter'
import type { SyncedGroupStore } from '../store/SyncedGroupStore'
import { storedChatListState } from '../storedChatListState'
import { applyNoticeToGroup } from './applyNoticeToGroup'

/** Many, because an open conversation renders after each batch. With 1,000, slow phones freeze for a second. */
const batchSize = 400

/** Notices don't count as unread, except for new images and videos of a game. */
const countsAsUnread = ({ body, notification_type, sender_user }: GroupChatMessageModel) =>
  sender_user !== undefined && (body.kind !== 'notice' || notification_type === 'game_aigc_generated')

/** Maximum delay of messages spoken in a call, which are transcribed first. In ms. */
const maxTranscriptionDelay = 2500

/** Whether the user heard the message in the group's call, which they may have left since. */
function wasHeardInCall(message: GroupChatMessageModel, { isInCall, leftCallAt }: GroupChat): boolean {
  if (isInCall) return wasSpokenInCall(message)
  const hasJustLeft = Date.now() - leftCallAt < maxTranscriptionDelay
  return message.inputType === callSpeechInputType && hasJustLeft
}

/**
 * Processes incoming messages in order. Fires an event for each of them, but updates their groups only once the buffer
 * is empty.
 */
export class MessageReceiver {
  private buffer: ImMessage[] = []
  private readonly changedGroups = new Set<ImGroupId>()
  private isRunning = false

  constructor(
    private readonly groups: SyncedGroupStore,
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
        // Not `else`, because a recall may have emptied the buffer in the meantime.
        if (this.buffer.length === 0) await this.refreshChangedGroups()
      } catch (error) {
        inAppLogUtil.logError(`agora: ${error}`)
      }
    }
    this.isRunning = false
  }

  /** Drops recalled messages that haven't been processed yet. */
  dropRecalled(recalled: readonly ImMessage[]): void {
    this.buffer = this.buffer.filter((message) => !recalled.some(({ id }) => id === message.id))
  }

  private async processBatch(batch: readonly ImMessage[]): Promise<void> {
    for (const message of batch) eventBus.fire(new AgoraMessageEvent(message))
    const received = batch
      .filter(({ body }) => !isEphemeralEvent(body.event))
      .map((message) => ({ ...message, model: parseMessage(message) }))
    // A new message restores a deleted conversation. Saved first, because the phone may kill the app at any time.
    for (const imGroupId of new Set(received.map(({ conversationId }) => conversationId)))
      storedChatListState.removeDeleteConversationId(imGroupId)

    const readIds = new Map<ImGroupId, string[]>()
    for (const { conversationId, id, isRead, model } of received) {
      const countsAsRead =
        !model || !countsAsUnread(model) || wasHeardInCall(model, this.groups.getGroup(conversationId))
      if (!isRead && countsAsRead) readIds.set(conversationId, [...(readIds.get(conversationId) ?? []), id])
    }
    for (const [imGroupId, ids] of readIds) await this.groups.client.markRead(imGroupId, ids)
    runInAction(() => {
      for (const { conversationId, isRead, model } of received) {
        if (!isRead && model?.mentionMe) this.groups.getGroup(conversationId).hasUnreadMention = true
      }
    })
    for (const { conversationId, model } of received) {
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
