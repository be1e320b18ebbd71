import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isRetryable } from '../../core/api/isRetryable'
import { isSuccessful } from '../../core/api/isSuccessful'
import { currentUserId } from '../../core/currentUserId'
import { retryOnReconnect } from '../../core/retryOnReconnect'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageVoteModel } from '../../model/message/MessageVoteModel'
import { getOwnReactionsInGroup, getReactions, toggleReaction } from '../../model/message/messageEndpoints'
import type { Vote } from '../../model/message/Vote'
import { withCrossTabLock } from '../../platform/withCrossTabLock'
import { EmojiHelper, type ReactionKey, reactionKeys } from './EmojiHelper'
import { unsentReactions } from './unsentReactions'
import { emojiIdFromVoteType, votesAfterReactionChange } from './votesAfterReactionChange'

/** Debounce: taps in quick succession are sent as a single change. */
const sendDebounceMs = 600
/** How long to hold back received counts after the user's reaction was sent, because they may not include it yet. */
const ignoreStaleVotesMs = 3000
/** How often a rejected reaction is sent again. Without a response, retries go on until there is one. */
const maxRetries = 3
/** Exponential backoff, in ms. */
const initialRetryDelay = 3000
const maxRetryDelay = 60_000

/** The user's reaction to one message, kept until the back end has it and no older counts can arrive. */
interface PendingReaction {
  /** Missing if the reaction is from an earlier session and its message hasn't been loaded yet. */
  message?: GroupChatMessageModel
  readonly imGroupId: ImGroupId
  /** Resolves when the user's previous reaction has been read from the database. */
  readonly storedReactionLoaded: Promise<void>
  /** Undefined for no reaction, here and in `serverEmojiId`. */
  wantedEmojiId: number | undefined
  /** The reaction that the back end has. After a failure, that is only a guess. */
  serverEmojiId: number | undefined
  /** Number of failed requests since the last successful one. */
  failures: number
  isSending: boolean
  /** The last change that was sent. Retries use the same idempotency key. */
  lastRequest?: { from: number | undefined; to: number | undefined; idempotencyKey: string }
  timer?: ReturnType<typeof setTimeout>
  /** Counts received in the meantime, which are shown in the end. */
  latestVotes?: Vote[] | undefined
}

type SyncResult = 'done' | 'refused' | 'unanswered'

/** `unanswered` is retried without a limit, `refused` only `maxRetries` times. */
const failureResult = (status?: number): SyncResult => (isRetryable({ status }) ? 'unanswered' : 'refused')

/** Emoji reactions to messages. Each user has one per message, and tapping the same emoji again removes it. */
export class MessageLikeController {
  /** Reactions to the message whose reaction list is open. Undefined until they are loaded. */
  messageVotes: readonly MessageVoteModel[] | undefined
  /** Id of the message whose reaction list is open. */
  private openVoterListId: string | undefined

  /** By message id of the messaging service. */
  private readonly pendingReactions = new Map<string, PendingReaction>()
  private stopRetrying = () => {}

  static get instance(): MessageLikeController {
    return locator.put(MessageLikeController, () => new MessageLikeController())
  }

  constructor() {
    makeObservable(this, { messageVotes: observableRef })
  }

  onInit(): void {
    this.stopRetrying = retryOnReconnect(() => this.processOfflineQueue())
    for (const [id, reaction] of unsentReactions.all()) {
      const { imGroupId, target, held } = reaction
      const storedReactionLoaded = Promise.resolve()
      this.pendingReactions.set(id, {
        imGroupId,
        wantedEmojiId: target,
        serverEmojiId: held,
        storedReactionLoaded,
        failures: 1,
        isSending: false,
      })
    }
    this.processOfflineQueue()
  }

  onClose(): void {
    this.stopRetrying()
    for (const pending of this.pendingReactions.values()) clearTimeout(pending.timer)
    this.pendingReactions.clear()
  }

  /** Optimistic update: shows the change right away, and sends it after a short delay. */
  async messageVote(message: GroupChatMessageModel, imGroupId: ImGroupId, emoji: ReactionKey): Promise<void> {
    const id = message.imMessageId
    if (!id) return
    const pending = this.pendingReactions.get(id) ?? this.createPendingReaction(id, message, imGroupId)
    clearTimeout(pending.timer)
    await pending.storedReactionLoaded
    const previousEmojiId = pending.wantedEmojiId
    const tappedEmojiId = reactionKeys.indexOf(emoji)
    pending.wantedEmojiId = previousEmojiId === tappedEmojiId ? undefined : tappedEmojiId
    runInAction(() => {
      message.votes = votesAfterReactionChange(message.votes, previousEmojiId, pending.wantedEmojiId)
    })
    void EmojiHelper.saveReaction(pending.wantedEmojiId, id, imGroupId)
    this.persistPending(id, pending)
    this.scheduleSend(sendDebounceMs, id, pending)
  }

  /** Adds the user's unsent reaction to a message that was just loaded. */
  applyPendingReaction(message: GroupChatMessageModel): void {
    const pending = this.pendingReactions.get(message.imMessageId ?? '')
    if (!pending) return
    pending.message = message
    pending.latestVotes = message.votes ?? []
    if (pending.wantedEmojiId !== pending.serverEmojiId)
      message.votes = votesAfterReactionChange(message.votes, pending.serverEmojiId, pending.wantedEmojiId)
  }

  /** Returns the counts to show after an edit. Holds back the new ones while the user's own reaction is pending. */
  votesAfterEdit(message: GroupChatMessageModel, votes: Vote[] | undefined): Vote[] | undefined {
    const pending = this.pendingReactions.get(message.imMessageId ?? '')
    if (!pending) return votes
    pending.latestVotes = votes ?? []
    return message.votes
  }

  /** Updates the stored reactions of the user from the back end, including those removed on other devices. */
  async syncGroupVotes(imGroupId: ImGroupId): Promise<void> {
    // Read these before the request, so that its response can't overwrite newer reactions.
    const storedReactions = await EmojiHelper.getGroupReactions(imGroupId)
    const { votes } = await this.fetchOwnVotes(imGroupId)
    if (!votes) return
    for (const id of new Set([...storedReactions.keys(), ...votes.keys()])) {
      const emojiId = votes.get(id)
      if (storedReactions.get(id) !== emojiId && !this.pendingReactions.has(id))
        await EmojiHelper.saveReaction(emojiId, id, imGroupId)
    }
  }

  /** Loads who has reacted to a message. */
  async getUserVote(imGroupId: ImGroupId, imMessageId: string): Promise<void> {
    this.openVoterListId = imMessageId
    const response = await ask(getReactions, {
      user_id: currentUserId(),
      third_message_id: imMessageId,
      third_group_id: imGroupId,
    })
    if (!isSuccessful(response) || this.openVoterListId !== imMessageId) return
    const votes = response.data?.data?.message_votes ?? []
    runInAction(() => {
      this.messageVotes = votes.filter(({ vote_type = -1 }) => vote_type >= 0)
    })
  }

  /** Call when the reaction list is closed. */
  clearVoters(): void {
    this.openVoterListId = undefined
    runInAction(() => {
      this.messageVotes = undefined
    })
  }

  /** Retries all failed reactions immediately, without waiting for their backoff. */
  processOfflineQueue(): void {
    for (const [id, pending] of this.pendingReactions) {
      if (pending.failures === 0) continue
      pending.failures = 1
      this.scheduleSend(0, id, pending)
    }
  }

  private createPendingReaction(
    id: string,
    message: GroupChatMessageModel,
    imGroupId: ImGroupId,
  ): PendingReaction {
    const pending: PendingReaction = {
      message,
      imGroupId,
      wantedEmojiId: undefined,
      serverEmojiId: undefined,
      failures: 0,
      isSending: false,
      storedReactionLoaded: EmojiHelper.getSelectedIndexFromIsar(id, imGroupId).then((stored) => {
        // If the counts don't include the stored reaction, it was removed on another device.
        const isCounted = message.votes?.some(
          ({ vote_type, count = 0 }) => emojiIdFromVoteType(vote_type) === String(stored) && count > 0,
        )
        if (isCounted) pending.serverEmojiId = pending.wantedEmojiId = stored
      }),
    }
    this.pendingReactions.set(id, pending)
    return pending
  }

  /** Does nothing during a request, because `send` schedules the next one itself. */
  private scheduleSend(delay: number, id: string, pending: PendingReaction): void {
    clearTimeout(pending.timer)
    if (!pending.isSending) pending.timer = setTimeout(() => void this.send(id, pending), delay)
  }

  /** Sends the reaction. Then schedules a newer change, a retry or the removal of the pending reaction. */
  private async send(id: string, pending: PendingReaction): Promise<void> {
    const { wantedEmojiId: sentEmojiId } = pending
    pending.isSending = true
    // The back end toggles reactions, so two tabs that send the same one would remove it again.
    const result = await withCrossTabLock('reactions', async () =>
      this.isStillPending(id, pending) ? this.syncToServer(id, pending, sentEmojiId) : 'unanswered',
    )
    pending.isSending = false
    if (!this.isStillPending(id, pending)) return
    const isSynced = result === 'done'
    pending.failures = isSynced ? 0 : pending.failures + 1
    if (isSynced) pending.serverEmojiId = sentEmojiId
    this.persistPending(id, pending)

    if (pending.wantedEmojiId !== sentEmojiId) this.scheduleSend(sendDebounceMs, id, pending)
    else if (isSynced) pending.timer = setTimeout(() => this.removePending(id, pending), ignoreStaleVotesMs)
    else if (result === 'refused' && pending.failures > maxRetries) this.rollBack(id, pending)
    else {
      const retryDelay = Math.min(initialRetryDelay * 2 ** (pending.failures - 1), maxRetryDelay)
      this.scheduleSend(retryDelay, id, pending)
    }
  }

  /** Stores the reaction until the back end has it, because the system may kill the app before that. */
  private persistPending(
    id: string,
    { imGroupId, wantedEmojiId, serverEmojiId, failures, isSending }: PendingReaction,
  ): void {
    const isSynced = wantedEmojiId === serverEmojiId && failures === 0 && !isSending
    if (isSynced) unsentReactions.remove(id)
    else unsentReactions.save(id, { imGroupId, target: wantedEmojiId, held: serverEmojiId })
  }

  /** Returns false once the user has signed out. */
  private isStillPending(id: string, pending: PendingReaction): boolean {
    return this.pendingReactions.get(id) === pending
  }

  private removePending(id: string, { message, latestVotes }: PendingReaction): void {
    this.pendingReactions.delete(id)
    if (message && latestVotes) {
      runInAction(() => {
        message.votes = latestVotes
      })
    }
  }

  /** Restores the previous reaction after the back end has rejected the new one. */
  private rollBack(id: string, pending: PendingReaction): void {
    const { message, imGroupId, wantedEmojiId, serverEmojiId } = pending
    runInAction(() => {
      if (message) message.votes = votesAfterReactionChange(message.votes, wantedEmojiId, serverEmojiId)
    })
    void EmojiHelper.saveReaction(serverEmojiId, id, imGroupId)
    unsentReactions.remove(id)
    this.removePending(id, pending)
  }

  /**
   * Sends the reaction if the back end doesn't have it yet. The back end toggles reactions, so sending the same one
   * twice removes it. After a failure, this first asks the back end what it has. The idempotency key covers requests
   * that arrive even later.
   */
  private async syncToServer(
    id: string,
    pending: PendingReaction,
    target: number | undefined,
  ): Promise<SyncResult> {
    const { imGroupId } = pending
    if (pending.failures > 0) {
      const { votes, status } = await this.fetchOwnVotes(imGroupId)
      if (!votes) return failureResult(status)
      pending.serverEmojiId = votes.get(id)
    }
    const { serverEmojiId } = pending
    if (serverEmojiId === target) return 'done'
    // The counts received so far don't include this change.
    pending.latestVotes = undefined
    const isRetry = pending.lastRequest?.from === serverEmojiId && pending.lastRequest?.to === target
    if (!isRetry) {
      pending.lastRequest = { from: serverEmojiId, to: target, idempotencyKey: crypto.randomUUID() }
    }
    const endpoint = { ...toggleReaction, idempotencyKey: pending.lastRequest?.idempotencyKey }
    const response = await ask(endpoint, {
      user_id: currentUserId(),
      third_message_id: id,
      third_group_id: imGroupId,
      // Sending the current reaction again removes it.
      vote_type: String(target ?? serverEmojiId),
    })
    const isAlreadyStored = response.status === 409
    return isSuccessful(response) || isAlreadyStored ? 'done' : failureResult(response.status)
  }

  /** Loads the emoji ids of the user's reactions, by message id. `votes` is missing if that fails. */
  private async fetchOwnVotes(
    imGroupId: ImGroupId,
  ): Promise<{ votes?: Map<string, number>; status?: number }> {
    const { data, status } = await ask(getOwnReactionsInGroup, { third_group_id: imGroupId })
    if (!data) return { status }
    const votes = data.data ?? []
    const entries = votes.flatMap(({ message_id, vote_type = '' }): [string, number][] =>
      message_id && /^\d+$/.test(vote_type) ? [[message_id, Number(vote_type)]] : [],
    )
    return { votes: new Map(entries), status }
  }
}

sessionLifecycle.removeOnSignOut(MessageLikeController)
