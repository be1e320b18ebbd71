import { makeObservable, observableRef, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { currentUserId } from '../../core/currentUserId'
import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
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
const mostRetries = 3

/** What the user does with one message. Faces are missing where there is none. */
interface Intent {
  readonly message: GroupChatMessageModel
  readonly imGroupId: ImGroupId
  /** The face that the user had before is known. */
  readonly ready: Promise<void>
  /** What the back end has. */
  confirmed: number | undefined
  target: number | undefined
  isSending: boolean
  timer?: ReturnType<typeof setTimeout>
  /** Counts that have arrived meanwhile; they are shown when the protection ends. */
  told?: Vote[] | undefined
}

interface Unsent {
  readonly imGroupId: ImGroupId
  readonly target: number | undefined
  retries: number
}

/** The faces with which people react to messages. Everybody has one a message; the same again takes it back. */
export class MessageLikeController {
  /** Who has reacted to the message whose list is open. */
  messageVotes: readonly MessageVoteModel[] = []

  /** By the messaging service's ids of the messages, as the next one. */
  private readonly intents = new Map<string, Intent>()
  private readonly unsent = new Map<string, Unsent>()
  private isProcessingQueue = false
  private stopListening = () => {}

  static get instance(): MessageLikeController {
    return locator.put(MessageLikeController, () => new MessageLikeController())
  }

  constructor() {
    makeObservable(this, { messageVotes: observableRef })
  }

  onInit(): void {
    this.stopListening = eventBus.on(GroupNotificationInitEvent, () => void this.processOfflineQueue())
  }

  onClose(): void {
    this.stopListening()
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
    for (const [id, face] of (await this.ownVotes(imGroupId)) ?? []) {
      if (!this.intents.has(id)) await EmojiHelper.select(face, id, imGroupId)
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

  /** Tries once more what the back end has not got. */
  async processOfflineQueue(): Promise<void> {
    if (this.isProcessingQueue) return
    this.isProcessingQueue = true
    for (const [id, item] of [...this.unsent]) {
      const isDone = await this.deliver(id, item.imGroupId, item.target)
      if (!isDone && ++item.retries >= mostRetries) this.unsent.delete(id)
    }
    this.isProcessingQueue = false
  }

  private open(id: string, message: GroupChatMessageModel, imGroupId: ImGroupId): Intent {
    const intent: Intent = {
      message,
      imGroupId,
      confirmed: undefined,
      target: undefined,
      isSending: false,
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
    if (!intent.isSending) intent.timer = setTimeout(() => void this.send(id, intent), debounce)
  }

  private async send(id: string, intent: Intent): Promise<void> {
    const { target, confirmed, imGroupId } = intent
    if (target !== confirmed || this.unsent.has(id)) {
      intent.isSending = true
      intent.told = undefined
      const isDone = await this.deliver(id, imGroupId, target, confirmed)
      intent.isSending = false
      if (isDone) {
        intent.confirmed = target
        if (this.unsent.size > 0) setTimeout(() => void this.processOfflineQueue(), 500)
      } else {
        intent.told = undefined
        this.unsent.set(id, { imGroupId, target, retries: 0 })
      }
      if (intent.target !== target) return this.schedule(id, intent)
    }
    intent.timer = setTimeout(() => this.forget(id, intent), protection)
  }

  private forget(id: string, { message, told }: Intent): void {
    this.intents.delete(id)
    if (told) {
      runInAction(() => {
        message.votes = told
      })
    }
  }

  /**
   * The back end toggles: it takes the face that it has as a wish to have none. So after a failure, when nobody knows
   * what has arrived, it is asked first.
   */
  private async deliver(
    id: string,
    imGroupId: ImGroupId,
    target: number | undefined,
    confirmed?: number,
  ): Promise<boolean> {
    const own = this.unsent.has(id) ? await this.ownVotes(imGroupId) : new Map([[id, confirmed]])
    if (!own) return false
    const held = own.get(id)
    if (held !== target) {
      const { answer, status } = await ask(voteMessage, {
        user_id: currentUserId(),
        third_message_id: id,
        third_group_id: imGroupId,
        vote_type: String(target ?? held),
      })
      const isKnownThere = status === 409
      if (!answer && !isKnownThere) return false
    }
    this.unsent.delete(id)
    return true
  }

  /** The user's faces by message; undefined when the back end can't say. */
  private async ownVotes(imGroupId: ImGroupId): Promise<Map<string, number> | undefined> {
    const { answer } = await ask(getOwnVotes, { third_group_id: imGroupId })
    if (!answer) return undefined
    const votes = answer.data ?? []
    return new Map(
      votes.flatMap(({ message_id, vote_type = '' }) =>
        message_id && /^\d+$/.test(vote_type) ? [[message_id, Number(vote_type)]] : [],
      ),
    )
  }
}

session.owns(MessageLikeController)
