import { compareStructural, runInAction } from 'mobx'
import { currentUserId } from '../../core/currentUserId'
import { observableFields } from '../../core/observableFields'
import type { ImMessage } from '../../platform/im/ImClient'
import { serverClock } from '../../platform/serverClock'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import { assistantId, type GroupChatMentionUserModel } from './GroupChatMentionUserModel'
import { GroupChatMessageType } from './GroupChatMessageType'
import type { MessageBody } from './MessageBody'
import { MessageFields, messageFieldNames } from './MessageFields'
import { noticeText } from './noticeText'
import { parseMessageBody } from './parseMessageBody'
import type { Vote } from './Vote'

/** Whose message it is: the signed-in user's, the assistant's, or another member's. */
export type GroupChatMessageRoleEnum = 'me' | 'zovri' | 'others'
/** How far the assistant is with what this message announced. */
export type GroupChatMessageProductStatusType = 'none' | 'start' | 'end' | 'error'

export const ZorviLoadingStatus = { noLoading: 0, start: 1, end: 2 } as const

/** What edits of a message leave alone for the most part. */
type StableFields = Omit<MessageFields, 'content' | 'votes' | 'loading_status' | 'time' | 'parent'>

/** What can change while the message is listed. */
const changingFields = {
  /** Who reads it is told of any change in the fields that have no place of their own here. */
  fields: {} as StableFields,
  /** See `content` for what to show. */
  rawContent: undefined as string | undefined,
  votes: undefined as Vote[] | undefined,
  loading_status: ZorviLoadingStatus.noLoading as number,
  time: undefined as number | undefined,
  /** See `parent`. */
  quotedFields: undefined as MessageFields | undefined,

  /** Milliseconds since the epoch; of a message that has not gone out, by this phone's clock. */
  imServerTime: undefined as number | undefined,
  sendStatus: undefined as ImMessage['status'] | undefined,

  /** Whole minutes since the message before it; from 5 on, the time stands above it. */
  timeGapMinutes: undefined as number | undefined,
  productStatus: 'none' as GroupChatMessageProductStatusType,
  /** The newest game message that has suggestions for a reply. */
  isLatestGameMessage: false,
  /** The list has been moved to it, and it flashes. */
  isHighlighted: false,
}

/** Every field reads as the message's own. */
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
 * One message of a conversation. It stays the same object for as long as it is listed: an edit, a reaction or the
 * service's answer changes only what they change, and so redraws only what shows it.
 */
export class GroupChatMessageModel extends (Fields as new () => Readonly<StableFields> &
  typeof changingFields) {
  /** Names its row in the list, also before the message has an id. */
  readonly key = ++lastKey
  imMessageId: string | undefined
  imConversationId: string | undefined
  /** Its place in the conversation, as the messaging service counts; a new one comes after all others. */
  imOrder = Number.MAX_SAFE_INTEGER
  /** When it came into its open conversation, by `performance.now()`: right then, these may be an answer's first words. */
  arrivedAt = Number.NEGATIVE_INFINITY
  /** Tells that somebody is at work, and is listed nowhere. */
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

  /** What it is. A view that reads it is drawn anew when the message becomes another thing, not with its words. */
  get body(): MessageBody {
    return parseMessageBody(this)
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
    // This one may go by the messaging service's id, which ends with the back end's.
    return user ? (user.id?.includes(userId) ?? false) : users.some(({ id }) => id === userId)
  }

  /** The assistant has written it, even if somebody else has passed it on. */
  get isByAssistant(): boolean {
    const { assistant_action_type: action, message_type: type, sender_user: sender } = this
    // A quote doesn't say that it was passed on.
    const mayBePassedOn = type === undefined || type === GroupChatMessageType.retweet
    return sender?.id === assistantId || (mayBePassedOn && action !== undefined)
  }

  get isGenerateThing(): boolean {
    return productActions.includes(this.assistant_action_type)
  }

  get isGenerateTemp(): boolean {
    return templateActions.includes(this.assistant_action_type)
  }

  /** "zorviTextAndFile" for what the assistant has made. */
  get productType(): 'none' | 'zorviTextAndFile' {
    const { body } = this
    const isDocument = body.kind === 'report' || body.kind === 'slides'
    const isProduct = body.kind === 'photo' || body.kind === 'film' || (isDocument && !body.isShared)
    return isProduct ? 'zorviTextAndFile' : 'none'
  }

  /** The assistant has been at it for so long that nobody believes it any more. */
  get zorviLoadingStatusIsTimeout(): boolean {
    const time = this.writtenAt
    return time !== undefined && minutesBetween(time, serverClock.now()) >= 5
  }

  /** In milliseconds since the epoch, by the back end's clock; undefined when the message doesn't say. */
  get writtenAt(): number | undefined {
    const { created_at: text = '', timezone } = this
    const isZoned = /(Z|[+-]\d\d:?\d\d)$/i.test(text)
    const time = Date.parse(timezone?.toLowerCase() === 'utc' && !isZoned ? `${text}Z` : text)
    return Number.isNaN(time) ? undefined : time
  }

  getRoleEnum(userId: string): GroupChatMessageRoleEnum {
    const id = this.sender_user?.id
    if (id !== undefined && id === userId) return 'me'
    return id === assistantId ? 'zovri' : 'others'
  }

  /** Puts the time header above the message, if it comes long enough after the one before it. */
  updateTimeGap(previous: GroupChatMessageModel | undefined): void {
    const times = [previous?.imServerTime, this.imServerTime]
    const [earlier, later] = times.includes(undefined) ? [previous?.writtenAt, this.writtenAt] : times
    if (!previous) this.timeGapMinutes = 5
    else this.timeGapMinutes = earlier && later ? Math.abs(minutesBetween(earlier, later)) : 0
  }

  /** Says what a later version of it says. What this phone has found out about it stays. */
  updateFrom(later: GroupChatMessageModel): void {
    runInAction(() => {
      this.fields = later.fields
      this.votes = later.votes
      this.quotedFields = later.quotedFields
      this.rawContent = later.rawContent
      this.time = later.time ?? this.time
      this.imMessageId = later.imMessageId
      this.imConversationId = later.imConversationId
      this.imOrder = later.imOrder
      this.imServerTime = later.imServerTime
      this.sendStatus = later.sendStatus
    })
  }

  /** Names its sender as this group and the signed-in user do. */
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
