import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isAnswered } from '../../core/api/isAnswered'
import { isDone } from '../../core/api/isDone'
import { currentUserId } from '../../core/currentUserId'
import { onNetworkBack } from '../../core/onNetworkBack'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageVoteModel } from '../../model/message/MessageVoteModel'
import { getOwnVotes, getVoters, voteMessage } from '../../model/message/messageCalls'
import type { Vote } from '../../model/message/Vote'
import { oneTabAtATime } from '../../platform/oneTabAtATime'
import { EmojiHelper, type EmojiKey, emojiKeys } from './EmojiHelper'
import { moveVote, typeOf } from './moveVote'
import { unsentReactions } from './unsentReactions'

/** Taps that come closer together are one change of mind. */
const debounce = 600
/** So long after a change, what is shown counts for more than what arrives: that may be older. */
const protection = 3000
/** Of what the back end refuses; out of reach, it is tried until it is there. */
const mostRetries = 3
/** Before the first retry; each further one waits twice as long, up to the longest. */
const firstPause = 3000
const longestPause = 60_000

/** What the user wants of one message, until the back end has it and nothing older arrives any more. */
interface Intent {
  /** Missing until it is shown, when the reaction is from an earlier run. */
  message?: GroupChatMessageModel
  readonly imGroupId: ImGroupId
  /** The face that the user had before is known. */
  readonly ready: Promise<void>
  /** The face; missing where there is to be none, as in the next one. */
  target: number | undefined
  /** What the back end has. After a failure that is only a guess. */
  held: number | undefined
  /** Since it was last sure to have what the user wants. */
  failures: number
  isSending: boolean
  /** What the back end was asked for last, and the name by which it is done once. */
  change?: { from: number | undefined; to: number | undefined; name: string }
  timer?: ReturnType<typeof setTimeout>
  /** Counts that have arrived meanwhile; they are shown at the end. */
  told?: Vote[] | undefined
}

type Outcome = 'done' | 'refused' | 'unanswered'

/** Without a sound answer, nobody knows whether it has arrived. */
const failure = (status?: number): Outcome => (isAnswered({ status }) ? 'refused' : 'unanswered')

/** The faces with which people react to messages. Everybody has one a message; the same again takes it back. */
export class MessageLikeController {
  /** Who has reacted to the message whose list is open; undefined while nobody knows. */
  messageVotes: readonly MessageVoteModel[] | undefined
  /** The message whose list is open. */
  private listedFor: string | undefined

  /** By the messaging service's ids of the messages. */
  private readonly intents = new Map<string, Intent>()
  private stopRetrying = () => {}

  static get instance(): MessageLikeController {
    return locator.put(MessageLikeController, () => new MessageLikeController())
  }

  constructor() {
    makeObservable(this, { messageVotes: observableRef })
  }

  onInit(): void {
    this.stopRetrying = onNetworkBack(() => this.processOfflineQueue())
    for (const [id, reaction] of unsentReactions.all()) {
      const { imGroupId, target, held } = reaction
      const ready = Promise.resolve()
      this.intents.set(id, { imGroupId, target, held, ready, failures: 1, isSending: false })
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
    const intent = this.intents.get(id) ?? this.open(id, message, imGroupId)
    clearTimeout(intent.timer)
    await intent.ready
    const previous = intent.target
    const tapped = emojiKeys.indexOf(face)
    intent.target = previous === tapped ? undefined : tapped
    runInAction(() => {
      message.votes = moveVote(message.votes, previous, intent.target)
    })
    void EmojiHelper.select(intent.target, id, imGroupId)
    this.keep(id, intent)
    this.sendAfter(debounce, id, intent)
  }

  /** Shows on a message that is read anew what the back end hasn't got yet. */
  showUnsent(message: GroupChatMessageModel): void {
    const intent = this.intents.get(message.imMessageId ?? '')
    if (!intent) return
    intent.message = message
    intent.told = message.votes ?? []
    if (intent.target !== intent.held) message.votes = moveVote(message.votes, intent.held, intent.target)
  }

  /** The counts to show for a message after an edit has brought others. */
  votesAfterEdit(message: GroupChatMessageModel, votes: Vote[] | undefined): Vote[] | undefined {
    const intent = this.intents.get(message.imMessageId ?? '')
    if (!intent) return votes
    intent.told = votes ?? []
    return message.votes
  }

  /** Brings the user's own reactions in a group onto this phone as the back end has them, those taken back, too. */
  async syncGroupVotes(imGroupId: ImGroupId): Promise<void> {
    // First: what the user does meanwhile is newer than the answer.
    const known = await EmojiHelper.allInGroup(imGroupId)
    const { votes } = await this.ownVotes(imGroupId)
    if (!votes) return
    for (const id of new Set([...known.keys(), ...votes.keys()])) {
      const face = votes.get(id)
      if (known.get(id) !== face && !this.intents.has(id)) await EmojiHelper.select(face, id, imGroupId)
    }
  }

  /** Finds out who has reacted to a message. */
  async getUserVote(imGroupId: ImGroupId, imMessageId: string): Promise<void> {
    this.listedFor = imMessageId
    const reply = await ask(getVoters, {
      user_id: currentUserId(),
      third_message_id: imMessageId,
      third_group_id: imGroupId,
    })
    if (!isDone(reply) || this.listedFor !== imMessageId) return
    const votes = reply.answer?.data?.message_votes ?? []
    runInAction(() => {
      this.messageVotes = votes.filter(({ vote_type = -1 }) => vote_type >= 0)
    })
  }

  /** The list is closed. */
  forgetVoters(): void {
    this.listedFor = undefined
    runInAction(() => {
      this.messageVotes = undefined
    })
  }

  /** Tries at once what the back end has not got; otherwise each waits longer and longer. */
  processOfflineQueue(): void {
    for (const [id, intent] of this.intents) {
      if (intent.failures === 0) continue
      intent.failures = 1
      this.sendAfter(0, id, intent)
    }
  }

  private open(id: string, message: GroupChatMessageModel, imGroupId: ImGroupId): Intent {
    const intent: Intent = {
      message,
      imGroupId,
      target: undefined,
      held: undefined,
      failures: 0,
      isSending: false,
      ready: EmojiHelper.getSelectedIndexFromIsar(id, imGroupId).then((stored) => {
        // Taken back on another phone.
        const isCounted = message.votes?.some(
          ({ vote_type, count = 0 }) => typeOf(vote_type) === String(stored) && count > 0,
        )
        if (isCounted) intent.held = intent.target = stored
      }),
    }
    this.intents.set(id, intent)
    return intent
  }

  /** What is on its way goes first, and sees to the rest. */
  private sendAfter(pause: number, id: string, intent: Intent): void {
    clearTimeout(intent.timer)
    if (!intent.isSending) intent.timer = setTimeout(() => void this.send(id, intent), pause)
  }

  private async send(id: string, intent: Intent): Promise<void> {
    const { target } = intent
    intent.isSending = true
    // The back end toggles: two tabs that tell it of the same reaction would take it back.
    const outcome = await oneTabAtATime('reactions', async () =>
      this.isCurrent(id, intent) ? this.tell(id, intent, target) : 'unanswered',
    )
    intent.isSending = false
    if (!this.isCurrent(id, intent)) return
    const isTold = outcome === 'done'
    intent.failures = isTold ? 0 : intent.failures + 1
    if (isTold) intent.held = target
    this.keep(id, intent)

    if (intent.target !== target) this.sendAfter(debounce, id, intent)
    else if (isTold) intent.timer = setTimeout(() => this.forget(id, intent), protection)
    else if (outcome === 'refused' && intent.failures > mostRetries) this.takeBack(id, intent)
    else this.sendAfter(Math.min(firstPause * 2 ** (intent.failures - 1), longestPause), id, intent)
  }

  /** The phone may stop the app before the back end knows. */
  private keep(id: string, { imGroupId, target, held, failures, isSending }: Intent): void {
    const isKnown = target === held && failures === 0 && !isSending
    if (isKnown) unsentReactions.forget(id)
    else unsentReactions.keep(id, { imGroupId, target, held })
  }

  /** Not any more once the user has signed out. */
  private isCurrent(id: string, intent: Intent): boolean {
    return this.intents.get(id) === intent
  }

  private forget(id: string, { message, told }: Intent): void {
    this.intents.delete(id)
    if (message && told) {
      runInAction(() => {
        message.votes = told
      })
    }
  }

  /** The back end won't have it, so nobody else ever saw the face. */
  private takeBack(id: string, intent: Intent): void {
    const { message, imGroupId, target, held } = intent
    runInAction(() => {
      if (message) message.votes = moveVote(message.votes, target, held)
    })
    void EmojiHelper.select(held, id, imGroupId)
    unsentReactions.forget(id)
    this.forget(id, intent)
  }

  /**
   * The back end toggles: it takes the face that it has as a wish to have none. So after a failure, when nobody knows
   * what has arrived, it is asked first; what arrives only later is known by its name.
   */
  private async tell(id: string, intent: Intent, target: number | undefined): Promise<Outcome> {
    const { imGroupId } = intent
    if (intent.failures > 0) {
      const { votes, status } = await this.ownVotes(imGroupId)
      if (!votes) return failure(status)
      intent.held = votes.get(id)
    }
    const { held } = intent
    if (held === target) return 'done'
    intent.told = undefined
    if (intent.change?.from !== held || intent.change?.to !== target) {
      intent.change = { from: held, to: target, name: crypto.randomUUID() }
    }
    const call = { ...voteMessage, requestName: intent.change?.name }
    const reply = await ask(call, {
      user_id: currentUserId(),
      third_message_id: id,
      third_group_id: imGroupId,
      vote_type: String(target ?? held),
    })
    const isKnownThere = reply.status === 409
    return isDone(reply) || isKnownThere ? 'done' : failure(reply.status)
  }

  /** The user's faces by message; missing when the back end can't say. */
  private async ownVotes(imGroupId: ImGroupId): Promise<{ votes?: Map<string, number>; status?: number }> {
    const { answer, status } = await ask(getOwnVotes, { third_group_id: imGroupId })
    if (!answer) return { status }
    const votes = answer.data ?? []
    const faces = votes.flatMap(({ message_id, vote_type = '' }): [string, number][] =>
      message_id && /^\d+$/.test(vote_type) ? [[message_id, Number(vote_type)]] : [],
    )
    return { votes: new Map(faces), status }
  }
}

session.owns(MessageLikeController)
