import { randomUUID } from 'node:crypto'
import { isObject } from '../../src/core/json/Codec'
import { limitJsonSize } from '../../src/core/json/limitJsonSize'
import { GroupType } from '../../src/model/group/GroupExtension'
import { sanitizeMessageType } from '../../src/model/message/GroupChatMessageType'
import type { NoticeKey } from '../../src/model/message/isSupportedMessage'
import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import { isSignal, type WireMessage } from '../../src/platform/im/protocol'
import type { Accounts } from '../accounts/Accounts'
import { accountIdFromIm, imUserId } from '../messaging/imUserId'
import type { Messaging, NewMessage } from '../messaging/Messaging'
import type { StoredMessage } from '../messaging/Timeline'
import { assistantId, type Group, type Groups } from './Groups'
import { ContentType, isTaskStep, type MessagePayload, MessageType, type User } from './MessagePayload'
import { maxNameCodeUnits } from './memberRoutes'

/** What a member's app decides of its message; everything else in a message is the back end's to say. */
const memberWritableKeys = [
  'attachments',
  'content',
  'content_type',
  'inputType',
  'lang',
  'mention_user',
  'mention_users',
  'messageCreateTime',
  'payload',
  'persona_info',
  'version',
  'agora_meta_id',
  'x_app',
]
/** What of a message stands in a quote: all that a view needs to name and to picture it. */
const quotedKeys = [
  'id',
  'third_message_id',
  'sender_user',
  'content_type',
  'assistant_action_type',
  'notification_type',
  'streaming_type',
  'inputType',
  'content',
  'translation',
  'attachments',
  'payload',
]

/** What has happened in a group doesn't wait for anybody, but for pictures and films of a game. */
const isNews = (message: MessagePayload) =>
  isTaskStep(message) ||
  (message.message_type === MessageType.system && message.notification_type !== 'game_aigc_generated')

/** Group messages as the app shows them: those of members completed and checked, and those of the back end. */
export class GroupMessages {
  constructor(
    private readonly messaging: Messaging,
    private readonly groups: Groups,
    private readonly accounts: Accounts,
  ) {
    messaging.completeMessage = (draft) => this.completeMessage(draft)
  }

  parsePayload(message: WireMessage): MessagePayload {
    const { app_data: data, group_custom_noti: notice } = message.params
    if (notice !== undefined) return { message_type: MessageType.system, ...JSON.parse(notice) }
    return JSON.parse(data ?? '{}')
  }

  /** The assistant speaks, unless the payload names another sender. */
  post(group: Group, payload: MessagePayload, time?: number): WireMessage {
    const id = randomUUID()
    const sender = payload.sender_user ?? this.userIn(group, assistantId)
    const full = this.withIds(group, id, {
      message_type: MessageType.assistantReply,
      content_type: ContentType.text,
      ...(sender.id === assistantId && { assistant_action_type: 1 }),
      version: '2.0',
      ...payload,
      created_at: new Date(time ?? Date.now()).toISOString(),
      sender_user: sender,
    })
    return this.messaging.post({
      id,
      reference: full.id!,
      groupId: group.imId,
      from: imUserId(sender.id),
      event: 'group_chat',
      params: { app_data: JSON.stringify(full) },
      ...(isNews(full) && { isNews: true }),
      ...(time && { time }),
    })
  }

  /** A grey line that each phone words in its own language. One that says `more` than that is a whole message. */
  postNotice(
    group: Group,
    key: NoticeKey,
    variables: Record<string, unknown> = {},
    more?: MessagePayload,
  ): void {
    const translation = { key, variables }
    if (more) {
      this.post(group, { message_type: MessageType.system, content: '', translation, ...more })
      return
    }
    this.messaging.post({
      id: randomUUID(),
      groupId: group.imId,
      from: imUserId(assistantId),
      event: 'group_custom_noti',
      params: { group_custom_noti: JSON.stringify({ translation, created_at: new Date().toISOString() }) },
      isNews: true,
    })
  }

  /** A person's own chat with the assistant goes by the assistant's name. */
  renameAssistant(group: Group, assistant: Group['assistant']): void {
    const isOwnChat = group.type === GroupType.assistant
    this.groups.update(group.id, { assistant, ...(isOwnChat && { name: assistant.nickname }) })
    const changed = this.groups.byId(group.id)!
    const sender_user = this.userIn(changed, assistantId)
    this.postNotice(changed, 'zorvi_updated', {}, { notification_type: 'zorvi_updated', sender_user })
  }

  /** Marks a listed message as being worked on, until the same is told with `false`. */
  setLoading(group: Group, messageId: string, isLoading: boolean): void {
    this.sendSignal(group, { loading_status: isLoading ? 1 : 2, start_message_id: messageId })
  }

  /** Somebody is composing. `asker` is whoever gets an answer: their app has them wait for it. */
  showTyping(group: Group, name: string, asker: User | undefined): void {
    this.sendSignal(group, { loading: true, npc_name: name, ...(asker && { sender_user: asker }) })
  }

  edit(imMessageId: string, change: MessagePayload): void {
    const message = this.messaging.message(imMessageId)
    if (!message || message.isRecalled) return
    this.messaging.edit(imMessageId, {
      app_data: JSON.stringify({ ...this.parsePayload(message), ...change }),
    })
  }

  userIn(group: Group, userId: string): User {
    if (userId === assistantId) {
      const { nickname, avatarUrl } = group.assistant
      return { id: assistantId, username: 'Zorvi', usernick: nickname, avatar_url: avatarUrl }
    }
    const account = this.accounts.byId(userId)
    const alias = group.members.find((member) => member.userId === userId)?.alias
    return {
      id: userId,
      username: account?.username ?? '',
      ...(alias && { usernick: alias }),
      avatar_url: account?.avatarUrl ?? '',
    }
  }

  /** For those who have the conversation open. */
  private sendSignal(group: Group, payload: MessagePayload): void {
    this.messaging.sendSignal({
      id: randomUUID(),
      groupId: group.imId,
      from: imUserId(assistantId),
      event: 'loading',
      params: { app_data: JSON.stringify(payload) },
    })
  }

  /** Nobody speaks for somebody else, least of all for the assistant or the back end. */
  private completeMessage(draft: NewMessage): NewMessage {
    const group = this.groups.byImId(draft.groupId)
    const { app_customexts: text, ...others } = draft.params
    if (!group || !text || Object.keys(others).length > 0) throw refusedError('The message has no content')
    const payload = limitJsonSize(parseObject(text))
    const senderId = accountIdFromIm(draft.from)
    const claimed = (payload.sender_user as User | undefined)?.id
    if (claimed !== senderId && claimed !== draft.from) throw refusedError('The message names another sender')
    if (draft.event.startsWith('rtc_') && isSignal(draft.event))
      return this.completeCallSignal(draft, payload)
    if (draft.event !== 'group_chat') throw refusedError(`Members don't send "${draft.event}"`)
    const isReadable =
      typeof (payload.content ?? '') === 'string' &&
      isListOfObjects(payload.attachments ?? []) &&
      isListOfObjects(payload.mention_users ?? []) &&
      isObject(payload.payload ?? {})
    const mentioned = () => [payload.mention_user ?? {}, ...(payload.mention_users ?? [])]
    if (!isReadable || mentioned().some(hasTooLongName)) throw refusedError('The message is not readable')

    const own = Object.fromEntries(
      memberWritableKeys.filter((key) => payload[key] != null).map((key) => [key, payload[key]]),
    )
    const full = this.withIds(group, draft.id, {
      content_type: ContentType.text,
      ...own,
      message_type: sanitizeMessageType(payload.message_type),
      ...(payload.content_type === ContentType.shareTemplate && { notification_type: 'user_share_filters' }),
      created_at: new Date().toISOString(),
      sender_user: this.userIn(group, senderId),
      ...this.quoteOf(group, payload.parent),
    })
    return { ...draft, reference: full.id!, params: { app_data: JSON.stringify(full) } }
  }

  /** A phone that rings shows who calls. */
  private completeCallSignal(draft: NewMessage, payload: MessagePayload): NewMessage {
    const { id, username, avatarUrl } = this.accounts.byId(accountIdFromIm(draft.from))!
    const rtc = { ...(payload.rtc as object), userId: id, userName: username, avatarUrl }
    return { ...draft, params: { app_customexts: JSON.stringify({ ...payload, rtc }) } }
  }

  /** Takes it back, also from the messages that quote it, and says so. */
  recall(group: Group, message: StoredMessage): void {
    const id = message.reference
    this.messaging.recall(message.id)
    const parent = this.recalledQuote(group, message)
    for (const later of this.messaging.messagesAfter(message)) {
      if (id && this.parsePayload(later).parent?.id === id) this.edit(later.id, { parent })
    }
    this.postNotice(group, 'message_recall', parent.translation?.variables)
  }

  /** What the person wrote goes, and what the assistant said to them or about them; others keep their own words. */
  removeUser(userId: string): void {
    for (const message of this.messaging.allMessages()) {
      if (message.isRecalled) continue
      const payload = this.parsePayload(message)
      const isAssistants = message.from === imUserId(assistantId)
      const isTheirs = message.from === imUserId(userId)
      const isGone = !this.groups.byImId(message.groupId)
      if (isTheirs || isGone || (isAssistants && JSON.stringify(payload).includes(userId))) {
        this.messaging.recall(message.id)
      } else if (payload.parent?.sender_user?.id === userId) {
        const { parent: _, ...rest } = payload
        this.messaging.edit(message.id, { app_data: JSON.stringify(rest) })
      }
    }
  }

  /**
   * The app names the message that it quotes, and the quote is taken from there: otherwise people could put words into
   * each other's mouths. A message that had not gone out yet was known by the messaging service's id only.
   */
  private quoteOf(group: Group, parent: MessagePayload | null | undefined): { parent?: MessagePayload } {
    const message =
      this.messaging.messageByReference(String(parent?.id)) ??
      this.messaging.message(String(parent?.third_message_id))
    if (message?.groupId !== group.imId) return {}
    if (message.isRecalled) return { parent: this.recalledQuote(group, message) }
    const original = this.parsePayload(message)
    const kept = quotedKeys.filter((key) => original[key] != null).map((key) => [key, original[key]])
    return { parent: Object.fromEntries(kept) }
  }

  /** What is left of it in a quote. */
  private recalledQuote(group: Group, { id, reference, from }: StoredMessage): MessagePayload {
    const sender = this.userIn(group, accountIdFromIm(from))
    const variables = { dto_user_id: sender.id, user_name: sender.usernick ?? sender.username }
    return {
      id: reference!,
      third_message_id: id,
      message_type: MessageType.system,
      content_type: ContentType.text,
      content: '',
      sender_user: sender,
      translation: { key: 'message_recall', variables },
    }
  }

  private withIds(group: Group, imMessageId: string, payload: MessagePayload): MessagePayload {
    return {
      ...payload,
      id: randomUUID(),
      group_id: group.id,
      third_message_id: imMessageId,
      third_chat_group_id: group.imId,
      timezone: 'utc',
    }
  }
}

const isListOfObjects = (value: unknown) => Array.isArray(value) && value.every(isObject)

/** Phones look for the names in the text. */
const hasTooLongName = (person: object) =>
  Object.values(person).some((value) => typeof value === 'string' && value.length > maxNameCodeUnits)

const refusedError = (description: string) => new ImError(ImErrorCode.refused, description)

function parseObject(text: string): MessagePayload {
  try {
    const value = JSON.parse(text)
    if (typeof value === 'object' && value !== null && !Array.isArray(value)) return value
  } catch {
    // Refused like any other text that is no object.
  }
  throw refusedError('The message is not readable')
}
