import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { isOnline, NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import type { ImGroupId } from '../../model/group/ids'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { MessageVoteModel } from '../../model/message/MessageVoteModel'
import { getOwnVotes, getVoters, voteMessage } from '../../model/message/messageCalls'
import type { Vote } from '../../model/message/Vote'
import { EmojiHelper, type EmojiKey, emojiKeys } from './EmojiHelper'
import { moveVote, typeOf } from './moveVote'

/** Taps that come closer together are one change of mind. */
const debounce = 600
/** So long after a change, what is shown counts for more than what arrives: that may be older. */
const protection = 3000
/** Of what the back end refuses; out of reach, it is tried until it is there. */
const mostRetries = 3
/** Before the first retry; each further one waits twice as long, up to the longest. */
const firstPause = 3000
const longestPause = 60_000

/** What the user does with one message. Faces are missing where there is none. */
interface Intent {
  readonly message: GroupChatMessageModel
  readonly imGroupId: ImGroupId
  /** The face that the user had before is known. */
  readonly ready: Promise<void>
  /** What the back end has. */
  confirmed: number | undefined
  target: number | undefined
  timer?: ReturnType<typeof setTimeout>
  /** Counts that have arrived meanwhile; they are shown when the protection ends. */
  told?: Vote[] | undefined
}

/** Without an answer, nobody knows whether it has arrived. */
type Outcome = 'done' | 'refused' | 'unanswered'

interface Change extends Pick<Intent, 'message' | 'imGroupId' | 'target'> {
  /** What the back end has, as far as anybody knows. */
  held: number | undefined
  refusals: number
}

/** The faces with which people react to messages. Everybody has one a message; the same again takes it back. */
export class MessageLikeController {
  /** Who has reacted to the message whose list is open. */
  messageVotes: readonly MessageVoteModel[] = []

  /** By the messaging service's ids of the messages, as the next one. */
  private readonly intents = new Map<string, Intent>()
  private readonly unsent = new Map<string, Change>()
  private readonly sending = new Set<string>()
  private isProcessingQueue = false
  private pause = firstPause
  private nextRun: ReturnType<typeof setTimeout> | undefined
  private endings: (() => void)[] = []
  private isOver = false

  static get instance(): MessageLikeController {
    return locator.put(MessageLikeController, () => new MessageLikeController())
  }

  constructor() {
    makeObservable(this, { messageVotes: observableRef })
  }

  onInit(): void {
    const tryNow = () => {
      this.pause = firstPause
      void this.processOfflineQueue()
    }
    this.endings = [
      eventBus.on(GroupNotificationInitEvent, tryNow),
      eventBus.on(NetworkStatusEvent, ({ results }) => isOnline(results) && tryNow()),
    ]
  }

  onClose(): void {
    this.isOver = true
    for (const end of this.endings) end()
    clearTimeout(this.nextRun)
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
    this.schedule(id, intent)
  }

  /** The counts to show for a message after an edit has brought others. */
  votesAfterEdit(message: GroupChatMessageModel, votes: Vote[] | undefined): Vote[] | undefined {
    const intent = this.intents.get(message.imMessageId ?? '')
    if (!intent) return votes
    intent.told = votes ?? []
    return message.votes
  }

  /** Brings the user's own reactions in a group from the back end onto this phone. */
  async syncGroupVotes(imGroupId: ImGroupId): Promise<void> {
    for (const [id, face] of (await this.ownVotes(imGroupId)).votes ?? []) {
      if (!this.intents.has(id) && !this.unsent.has(id)) await EmojiHelper.select(face, id, imGroupId)
    }
  }

  /** Finds out who has reacted to a message. */
  async getUserVote(imGroupId: ImGroupId, imMessageId: string): Promise<void> {
    const { answer } = await ask(getVoters, {
      user_id: currentUserId(),
      third_message_id: imMessageId,
      third_group_id: imGroupId,
    })
    if (!answer) return
    const votes = answer.data?.message_votes ?? []
    runInAction(() => {
      this.messageVotes = votes.filter(({ vote_type = -1 }) => vote_type >= 0)
    })
  }

  /** Tries once more what the back end has not got, and again later while something is left. */
  async processOfflineQueue(): Promise<void> {
    if (this.isProcessingQueue) return
    this.isProcessingQueue = true
    for (const [id, change] of [...this.unsent]) {
      if (this.sending.has(id) || this.unsent.get(id) !== change) continue
      await this.deliver(id, change)
      const intent = this.intents.get(id)
      if (intent) this.goOn(id, intent, change.target)
    }
    this.isProcessingQueue = false
    this.retryLater()
  }

  private retryLater(): void {
    clearTimeout(this.nextRun)
    if (this.isOver) return
    if (this.unsent.size === 0) {
      this.pause = firstPause
      return
    }
    this.nextRun = setTimeout(() => void this.processOfflineQueue(), this.pause)
    this.pause = Math.min(this.pause * 2, longestPause)
  }

  private open(id: string, message: GroupChatMessageModel, imGroupId: ImGroupId): Intent {
    const intent: Intent = {
      message,
      imGroupId,
      confirmed: undefined,
      target: undefined,
      ready: EmojiHelper.getSelectedIndexFromIsar(id, imGroupId).then((stored) => {
        // Taken back on another phone.
        const isCounted = message.votes?.some(
          ({ vote_type, count = 0 }) => typeOf(vote_type) === String(stored) && count > 0,
        )
        if (isCounted) intent.confirmed = intent.target = stored
      }),
    }
    this.intents.set(id, intent)
    return intent
  }

  private schedule(id: string, intent: Intent): void {
    clearTimeout(intent.timer)
    if (!this.sending.has(id)) intent.timer = setTimeout(() => void this.send(id, intent), debounce)
  }

  private async send(id: string, intent: Intent): Promise<void> {
    const { message, imGroupId, target, confirmed } = intent
    if (target !== confirmed || this.unsent.has(id)) {
      intent.told = undefined
      await this.deliver(id, { message, imGroupId, target, held: confirmed, refusals: 0 })
      if (this.unsent.has(id)) intent.told = undefined
      if (this.unsent.size > 0) this.retryLater()
    }
    this.goOn(id, intent, target)
  }

  /** What the user has tapped meanwhile comes next. */
  private goOn(id: string, intent: Intent, sent: number | undefined): void {
    clearTimeout(intent.timer)
    if (intent.target === sent) intent.timer = setTimeout(() => this.forget(id, intent), protection)
    else this.schedule(id, intent)
  }

  private forget(id: string, { message, told }: Intent): void {
    this.intents.delete(id)
    if (told) {
      runInAction(() => {
        message.votes = told
      })
    }
  }

  /** What the back end hasn't got afterwards is among the unsent. */
  private async deliver(id: string, change: Change): Promise<void> {
    this.sending.add(id)
    const outcome = await this.tell(id, change)
    this.sending.delete(id)
    if (outcome === 'refused') change.refusals++
    const isOver = outcome === 'done' || change.refusals > mostRetries
    if (!isOver) {
      this.unsent.set(id, change)
      return
    }
    this.unsent.delete(id)
    this.pause = firstPause
    const intent = this.intents.get(id)
    if (outcome === 'refused') this.takeBack(id, change, intent)
    else if (intent) intent.confirmed = change.target
  }

  /** The back end won't have it, so nobody else ever saw the face. */
  private takeBack(id: string, { message, imGroupId, target, held }: Change, intent?: Intent): void {
    if (intent && intent.target !== target) return
    if (intent) intent.confirmed = intent.target = held
    runInAction(() => {
      message.votes = moveVote(message.votes, target, held)
    })
    void EmojiHelper.select(held, id, imGroupId)
  }

  /**
   * The back end toggles: it takes the face that it has as a wish to have none. So after a failure, when nobody knows
   * what has arrived, it is asked first.
   */
  private async tell(id: string, change: Change): Promise<Outcome> {
    const { imGroupId, target } = change
    if (this.unsent.has(id)) {
      const { votes, status } = await this.ownVotes(imGroupId)
      if (!votes) return status ? 'refused' : 'unanswered'
      change.held = votes.get(id)
    }
    if (change.held === target) return 'done'
    const { answer, status } = await ask(voteMessage, {
      user_id: currentUserId(),
      third_message_id: id,
      third_group_id: imGroupId,
      vote_type: String(target ?? change.held),
    })
    const isKnownThere = status === 409
    if (answer || isKnownThere) return 'done'
    return status ? 'refused' : 'unanswered'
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
