import { compareStructural, runInAction } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { hasTimeZone } from '../../core/format/parseAsUtc'
import { observableFields } from '../../core/observableFields'
import type { ImMessage } from '../../platform/im/ImClient'
import { serverClock } from '../../platform/serverClock'
import { classifyMessage } from './classifyMessage'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import { assistantId, type GroupChatMentionUserModel } from './GroupChatMentionUserModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import type { MessageBody } from './MessageBody'
import { MessageFields, messageFieldNames } from './MessageFields'
import { noticeText } from './noticeText'
import type { Vote } from './Vote'

/** The sender: the signed-in user, the assistant or another member. */
export type GroupChatMessageRoleEnum = 'me' | 'zovri' | 'others'
/** Progress of the result that a message announced. */
export type GroupChatMessageProductStatusType = 'none' | 'start' | 'end' | 'error'

export const ZorviLoadingStatus = { noLoading: 0, start: 1, end: 2 } as const

const loadingTimeoutMinutes = 5
/** `TimeHeader` shows the time from this gap on. */
export const timeHeaderGapMinutes = 5

/** Fields that rarely change when a message is edited. */
type StableFields = Omit<MessageFields, 'content' | 'votes' | 'loading_status' | 'time' | 'parent'>

/** Observable fields, which can change while the message is listed. */
const changingFields = {
  /** All fields that aren't observable on their own. A change to one of them notifies the observers of all. */
  fields: {} as StableFields,
  /** Text as received. See `content` for the text to show. */
  rawContent: undefined as string | undefined,
  votes: undefined as Vote[] | undefined,
  loading_status: ZorviLoadingStatus.noLoading as number,
  time: undefined as number | undefined,
  /** See `parent`. */
  quotedFields: undefined as MessageFields | undefined,

  /** In ms since the epoch. An estimate until the message has been sent. */
  imServerTime: undefined as number | undefined,
  sendStatus: undefined as ImMessage['status'] | undefined,

  /** Whole minutes since the previous message. From `timeHeaderGapMinutes` on, the time is shown above the message. */
  timeGapMinutes: undefined as number | undefined,
  productStatus: 'none' as GroupChatMessageProductStatusType,
  /** Whether this is the newest game message that offers suggested replies. */
  isLatestGameMessage: false,
  /** Makes the message flash after the list has scrolled to it. */
  isHighlighted: false,
}

/** Adds a getter for each field in `fields`. */
class Fields extends observableFields(changingFields) {}
for (const name of messageFieldNames) {
  if (name in changingFields) continue
  Object.defineProperty(Fields.prototype, name, {
    get(this: Fields) {
      return this.fields[name as keyof StableFields]
    },
  })
}

let lastKey = 0

/**
 * A message in a conversation. The object stays the same while the message is listed: edits, reactions and acks update
 * its fields, so that only the views of changed fields re-render.
 */
export class GroupChatMessageModel extends (Fields as new () => Readonly<StableFields> &
  typeof changingFields) {
  /** React key for the message's row. Unlike the ids, it is known from the start and never changes. */
  readonly key = ++lastKey
  imMessageId: string | undefined
  imConversationId: string | undefined
  /** Position in the conversation, assigned by the messaging service. Unsent messages come last. */
  imOrder = Number.MAX_SAFE_INTEGER
  /** When the message arrived in the open conversation, by `performance.now()`. A new answer may still be streaming. */
  arrivedAt = Number.NEGATIVE_INFINITY
  /** Signals that the assistant is working or another user is typing. Never listed. */
  isLoadingSignal = false
  private cachedParent: { quoted: MessageFields; message: GroupChatMessageModel } | undefined

  constructor({ content, votes, loading_status, time, parent, ...fields }: MessageFields) {
    super()
    this.fields = fields
    this.rawContent = content
    this.votes = votes
    this.loading_status = loading_status ?? ZorviLoadingStatus.noLoading
    this.time = time
    this.quotedFields = parent
  }

  /** The text to show. */
  get content(): string {
    const { translation, payload, rawContent = '', sender_user: sender } = this
    const assistantName = (sender?.id === assistantId && sender.usernick) || undefined
    return (translation && noticeText(translation, payload?.task_items, assistantName)) ?? rawContent
  }

  /** The parsed message. Views that only use `body` don't re-render when the text of a plain message changes. */
  get body(): MessageBody {
    return classifyMessage(this)
  }

  /** The message that this one quotes. */
  get parent(): GroupChatMessageModel | undefined {
    const { quotedFields } = this
    if (!quotedFields) return undefined
    if (this.cachedParent?.quoted !== quotedFields) {
      this.cachedParent = { quoted: quotedFields, message: new GroupChatMessageModel(quotedFields) }
    }
    return this.cachedParent.message
  }

  get mentionMe(): boolean {
    const { message_type: type, mention_user: user, mention_users: users = [] } = this
    if (!mentionMessageTypes.includes(type)) return false
    const userId = currentUserId()
    if (userId === '') return false
    if (!user) return users.some(({ id }) => id === userId)
    // `mention_user` may have the messaging service's id, which ends with the back end's id.
    return user.id?.includes(userId) ?? false
  }

  /** Whether the assistant wrote the message, even if a member forwarded it. */
  get isByAssistant(): boolean {
    const { assistant_action_type: action, message_type: type, sender_user: sender } = this
    // Quotes have no type, so a quoted message may have been forwarded.
    const mayBeForwarded = type === undefined || type === GroupChatMessageType.retweet
    return sender?.id === assistantId || (mayBeForwarded && action !== undefined)
  }

  get isGenerateThing(): boolean {
    return productActions.includes(this.assistant_action_type)
  }

  get isGenerateTemp(): boolean {
    return templateActions.includes(this.assistant_action_type)
  }

  /** "zorviTextAndFile" for results created by the assistant. */
  get productType(): 'none' | 'zorviTextAndFile' {
    const { body } = this
    const isDocument = body.kind === 'report' || body.kind === 'slides'
    const isProduct = body.kind === 'image' || body.kind === 'video' || (isDocument && !body.isShared)
    return isProduct ? 'zorviTextAndFile' : 'none'
  }

  /** Whether the assistant is taking too long, so that the loading indicator should disappear. */
  get zorviLoadingStatusIsTimeout(): boolean {
    const time = this.writtenAt
    return time !== undefined && minutesBetween(time, serverClock.now()) >= loadingTimeoutMinutes
  }

  /** In ms since the epoch, by the back end's clock. Undefined if `created_at` is missing or invalid. */
  get writtenAt(): number | undefined {
    const { created_at: text = '', timezone } = this
    const time = Date.parse(timezone?.toLowerCase() === 'utc' && !hasTimeZone(text) ? `${text}Z` : text)
    return Number.isNaN(time) ? undefined : time
  }

  getRoleEnum(userId: string): GroupChatMessageRoleEnum {
    const id = this.sender_user?.id
    if (id !== undefined && id === userId) return 'me'
    return id === assistantId ? 'zovri' : 'others'
  }

  /** Updates the time shown above the message, which depends on the gap to the previous message. */
  updateTimeGap(previous: GroupChatMessageModel | undefined): void {
    if (!previous) {
      this.timeGapMinutes = timeHeaderGapMinutes
      return
    }
    const serverTimes = [previous.imServerTime, this.imServerTime]
    const hasServerTimes = !serverTimes.includes(undefined)
    const [earlier, later] = hasServerTimes ? serverTimes : [previous.writtenAt, this.writtenAt]
    this.timeGapMinutes = earlier && later ? Math.abs(minutesBetween(earlier, later)) : 0
  }

  /** Applies a newer version of the message. State that only exists on this device is kept. */
  updateFrom(newer: GroupChatMessageModel): void {
    runInAction(() => {
      this.fields = newer.fields
      this.votes = newer.votes
      this.quotedFields = newer.quotedFields
      this.rawContent = newer.rawContent
      this.time = newer.time ?? this.time
      this.imMessageId = newer.imMessageId
      this.imConversationId = newer.imConversationId
      this.imOrder = newer.imOrder
      this.imServerTime = newer.imServerTime
      this.sendStatus = newer.sendStatus
    })
  }

  /** Applies the sender's name and avatar in this group, and the signed-in user's private name for them. */
  updateSender(names: Partial<GroupChatMentionUserModel>): void {
    const sender_user = { ...this.sender_user, ...names }
    if (!compareStructural(this.sender_user, sender_user)) this.fields = { ...this.fields, sender_user }
  }

  setVoiceUri(uri: string): void {
    if (this.voice) this.fields = { ...this.fields, voice: { ...this.voice, uri } }
  }

  toJson(): Record<string, unknown> {
    const { fields, rawContent: content, votes, quotedFields: parent } = this
    return MessageFields.write!({ ...fields, content, votes, parent }) as Record<string, unknown>
  }
}

const mentionMessageTypes: unknown[] = [
  GroupChatMessageType.atMember,
  GroupChatMessageType.atAssistant,
  GroupChatMessageType.reply,
]
const productActions: unknown[] = [
  GroupAssistantActionType.generateThingStart,
  GroupAssistantActionType.generateThingEnd,
  GroupAssistantActionType.generateThingError,
]
const templateActions: unknown[] = [
  GroupAssistantActionType.templateStart,
  GroupAssistantActionType.templateEnd,
]

const minutesBetween = (earlier: number, later: number) => Math.trunc((later - earlier) / 60_000)
