import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isFinalResponse } from '../../core/api/isFinalResponse'
import { isSuccessful } from '../../core/api/isSuccessful'
import { currentUserId } from '../../core/currentUserId'
import { onReconnect } from '../../core/onReconnect'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageVoteModel } from '../../model/message/MessageVoteModel'
import { getOwnReactions, getReactions, toggleReaction } from '../../model/message/messageCalls'
import type { Vote } from '../../model/message/Vote'
import { withCrossTabLock } from '../../platform/withCrossTabLock'
import { EmojiHelper, type EmojiKey, emojiKeys } from './EmojiHelper'
import { moveVote, normalizeVoteType } from './moveVote'
import { unsentReactions } from './unsentReactions'

/** Taps that come closer together are one change of mind. */
const sendDebounceMs = 600
/** So long after a change, what is shown counts for more than what arrives: that may be older. */
const ignoreStaleVotesMs = 3000
/** Of what the back end refuses; out of reach, it is tried until it is there. */
const maxRetries = 3
/** Before the first retry; each further one waits twice as long, up to the longest. */
const initialRetryDelay = 3000
const maxRetryDelay = 60_000

/** What the user wants of one message, until the back end has it and nothing older arrives any more. */
interface PendingReaction {
  /** Missing until it is shown, when the reaction is from an earlier run. */
  message?: GroupChatMessageModel
  readonly imGroupId: ImGroupId
  /** The face that the user had before is known. */
  readonly storedReactionLoaded: Promise<void>
  /** The face; missing where there is to be none, as in the next one. */
  wantedEmojiId: number | undefined
  /** What the back end has. After a failure that is only a guess. */
  serverEmojiId: number | undefined
  /** Since it was last sure to have what the user wants. */
  failures: number
  isSending: boolean
  /** What the back end was asked for last, and the name by which it is done once. */
  lastRequest?: { from: number | undefined; to: number | undefined; name: string }
  timer?: ReturnType<typeof setTimeout>
  /** Counts that have arrived meanwhile; they are shown at the end. */
  latestVotes?: Vote[] | undefined
}

type SyncResult = 'done' | 'refused' | 'unanswered'

/** Without a sound answer, nobody knows whether it has arrived. */
const failureResult = (status?: number): SyncResult =>
  isFinalResponse({ status }) ? 'refused' : 'unanswered'

/** The faces with which people react to messages. Everybody has one a message; the same again takes it back. */
export class MessageLikeController {
  /** Who has reacted to the message whose list is open; undefined while nobody knows. */
  messageVotes: readonly MessageVoteModel[] | undefined
  /** The message whose list is open. */
  private openVoterListId: string | undefined

  /** By the messaging service's ids of the messages. */
  private readonly intents = new Map<string, PendingReaction>()
  private stopRetrying = () => {}

  static get instance(): MessageLikeController {
    return locator.put(MessageLikeController, () => new MessageLikeController())
  }

  constructor() {
    makeObservable(this, { messageVotes: observableRef })
  }

  onInit(): void {
    this.stopRetrying = onReconnect(() => this.processOfflineQueue())
    for (const [id, reaction] of unsentReactions.all()) {
      const { imGroupId, target, held } = reaction
      const storedReactionLoaded = Promise.resolve()
      this.intents.set(id, {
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
    for (const intent of this.intents.values()) clearTimeout(intent.timer)
    this.intents.clear()
  }

  /** Shows the change at once, and tells the back end when the user has made up their mind. */
  async messageVote(message: GroupChatMessageModel, imGroupId: ImGroupId, face: EmojiKey): Promise<void> {
    const id = message.imMessageId
    if (!id) return
    const intent = this.intents.get(id) ?? this.createPendingReaction(id, message, imGroupId)
    clearTimeout(intent.timer)
    await intent.storedReactionLoaded
    const previous = intent.wantedEmojiId
    const tapped = emojiKeys.indexOf(face)
    intent.wantedEmojiId = previous === tapped ? undefined : tapped
    runInAction(() => {
      message.votes = moveVote(message.votes, previous, intent.wantedEmojiId)
    })
    void EmojiHelper.saveReaction(intent.wantedEmojiId, id, imGroupId)
    this.persistPending(id, intent)
    this.scheduleSend(sendDebounceMs, id, intent)
  }

  /** Shows on a message that is read anew what the back end hasn't got yet. */
  applyPendingReaction(message: GroupChatMessageModel): void {
    const intent = this.intents.get(message.imMessageId ?? '')
    if (!intent) return
    intent.message = message
    intent.latestVotes = message.votes ?? []
    if (intent.wantedEmojiId !== intent.serverEmojiId)
      message.votes = moveVote(message.votes, intent.serverEmojiId, intent.wantedEmojiId)
  }

  /** The counts to show for a message after an edit has brought others. */
  votesAfterEdit(message: GroupChatMessageModel, votes: Vote[] | undefined): Vote[] | undefined {
    const intent = this.intents.get(message.imMessageId ?? '')
    if (!intent) return votes
    intent.latestVotes = votes ?? []
    return message.votes
  }

  /** Brings the user's own reactions in a group onto this phone as the back end has them, those taken back, too. */
  async syncGroupVotes(imGroupId: ImGroupId): Promise<void> {
    // First: what the user does meanwhile is newer than the answer.
    const known = await EmojiHelper.getGroupReactions(imGroupId)
    const { votes } = await this.fetchOwnVotes(imGroupId)
    if (!votes) return
    for (const id of new Set([...known.keys(), ...votes.keys()])) {
      const face = votes.get(id)
      if (known.get(id) !== face && !this.intents.has(id)) await EmojiHelper.saveReaction(face, id, imGroupId)
    }
  }

  /** Finds out who has reacted to a message. */
  async getUserVote(imGroupId: ImGroupId, imMessageId: string): Promise<void> {
    this.openVoterListId = imMessageId
    const reply = await ask(getReactions, {
      user_id: currentUserId(),
      third_message_id: imMessageId,
      third_group_id: imGroupId,
    })
    if (!isSuccessful(reply) || this.openVoterListId !== imMessageId) return
    const votes = reply.data?.data?.message_votes ?? []
    runInAction(() => {
      this.messageVotes = votes.filter(({ vote_type = -1 }) => vote_type >= 0)
    })
  }

  /** The list is closed. */
  clearVoters(): void {
    this.openVoterListId = undefined
    runInAction(() => {
      this.messageVotes = undefined
    })
  }

  /** Tries at once what the back end has not got; otherwise each waits longer and longer. */
  processOfflineQueue(): void {
    for (const [id, intent] of this.intents) {
      if (intent.failures === 0) continue
      intent.failures = 1
      this.scheduleSend(0, id, intent)
    }
  }

  private createPendingReaction(
    id: string,
    message: GroupChatMessageModel,
    imGroupId: ImGroupId,
  ): PendingReaction {
    const intent: PendingReaction = {
      message,
      imGroupId,
      wantedEmojiId: undefined,
      serverEmojiId: undefined,
      failures: 0,
      isSending: false,
      storedReactionLoaded: EmojiHelper.getSelectedIndexFromIsar(id, imGroupId).then((stored) => {
        // Taken back on another phone.
        const isCounted = message.votes?.some(
          ({ vote_type, count = 0 }) => normalizeVoteType(vote_type) === String(stored) && count > 0,
        )
        if (isCounted) intent.serverEmojiId = intent.wantedEmojiId = stored
      }),
    }
    this.intents.set(id, intent)
    return intent
  }

  /** What is on its way goes first, and sees to the rest. */
  private scheduleSend(pause: number, id: string, intent: PendingReaction): void {
    clearTimeout(intent.timer)
    if (!intent.isSending) intent.timer = setTimeout(() => void this.send(id, intent), pause)
  }

  private async send(id: string, intent: PendingReaction): Promise<void> {
    const { wantedEmojiId } = intent
    intent.isSending = true
    // The back end toggles: two tabs that tell it of the same reaction would take it back.
    const outcome = await withCrossTabLock('reactions', async () =>
      this.isStillPending(id, intent) ? this.syncToServer(id, intent, wantedEmojiId) : 'unanswered',
    )
    intent.isSending = false
    if (!this.isStillPending(id, intent)) return
    const isTold = outcome === 'done'
    intent.failures = isTold ? 0 : intent.failures + 1
    if (isTold) intent.serverEmojiId = wantedEmojiId
    this.persistPending(id, intent)

    if (intent.wantedEmojiId !== wantedEmojiId) this.scheduleSend(sendDebounceMs, id, intent)
    else if (isTold) intent.timer = setTimeout(() => this.removePending(id, intent), ignoreStaleVotesMs)
    else if (outcome === 'refused' && intent.failures > maxRetries) this.rollBack(id, intent)
    else
      this.scheduleSend(Math.min(initialRetryDelay * 2 ** (intent.failures - 1), maxRetryDelay), id, intent)
  }

  /** The phone may stop the app before the back end knows. */
  private persistPending(
    id: string,
    { imGroupId, wantedEmojiId, serverEmojiId, failures, isSending }: PendingReaction,
  ): void {
    const isKnown = wantedEmojiId === serverEmojiId && failures === 0 && !isSending
    if (isKnown) unsentReactions.remove(id)
    else unsentReactions.save(id, { imGroupId, target: wantedEmojiId, held: serverEmojiId })
  }

  /** Not any more once the user has signed out. */
  private isStillPending(id: string, intent: PendingReaction): boolean {
    return this.intents.get(id) === intent
  }

  private removePending(id: string, { message, latestVotes }: PendingReaction): void {
    this.intents.delete(id)
    if (message && latestVotes) {
      runInAction(() => {
        message.votes = latestVotes
      })
    }
  }

  /** The back end won't have it, so nobody else ever saw the face. */
  private rollBack(id: string, intent: PendingReaction): void {
    const { message, imGroupId, wantedEmojiId, serverEmojiId } = intent
    runInAction(() => {
      if (message) message.votes = moveVote(message.votes, wantedEmojiId, serverEmojiId)
    })
    void EmojiHelper.saveReaction(serverEmojiId, id, imGroupId)
    unsentReactions.remove(id)
    this.removePending(id, intent)
  }

  /**
   * The back end toggles: it takes the face that it has as a wish to have none. So after a failure, when nobody knows
   * what has arrived, it is asked first; what arrives only later is known by its name.
   */
  private async syncToServer(
    id: string,
    intent: PendingReaction,
    target: number | undefined,
  ): Promise<SyncResult> {
    const { imGroupId } = intent
    if (intent.failures > 0) {
      const { votes, status } = await this.fetchOwnVotes(imGroupId)
      if (!votes) return failureResult(status)
      intent.serverEmojiId = votes.get(id)
    }
    const { serverEmojiId } = intent
    if (serverEmojiId === target) return 'done'
    intent.latestVotes = undefined
    if (intent.lastRequest?.from !== serverEmojiId || intent.lastRequest?.to !== target) {
      intent.lastRequest = { from: serverEmojiId, to: target, name: crypto.randomUUID() }
    }
    const call = { ...toggleReaction, idempotencyKey: intent.lastRequest?.name }
    const reply = await ask(call, {
      user_id: currentUserId(),
      third_message_id: id,
      third_group_id: imGroupId,
      vote_type: String(target ?? serverEmojiId),
    })
    const isKnownThere = reply.status === 409
    return isSuccessful(reply) || isKnownThere ? 'done' : failureResult(reply.status)
  }

  /** The user's faces by message; missing when the back end can't say. */
  private async fetchOwnVotes(
    imGroupId: ImGroupId,
  ): Promise<{ votes?: Map<string, number>; status?: number }> {
    const { data, status } = await ask(getOwnReactions, { third_group_id: imGroupId })
    if (!data) return { status }
    const votes = data.data ?? []
    const faces = votes.flatMap(({ message_id, vote_type = '' }): [string, number][] =>
      message_id && /^\d+$/.test(vote_type) ? [[message_id, Number(vote_type)]] : [],
    )
    return { votes: new Map(faces), status }
  }
}

session.removeOnSignOut(MessageLikeController)
