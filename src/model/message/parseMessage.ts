/*
 * Turns a raw message of the messaging service into the app's model. `parseMessageFields` picks
 * the JSON by its source: a member's data is sanitized and reduced to permitted fields, a notice
 * is forced to be a system message, and other back-end data may gain an attachment for the
 * assistant's result. `parseMessage` builds the model from these fields and adds what only the
 * service knows, such as order, time and sending status. Undefined at any step means that the
 * message is ignored.
 */
import { parseJsonObject } from '../../core/json/Codec'
import { sanitizeJson } from '../../core/json/sanitizeJson'
import type { ImMessage } from '../../platform/im/ImClient'
import { parseProduct } from '../product/GroupCreateMessageModel'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import { AttachmentCode } from './GroupChatAttachmentsModel'
import { assistantId, type GroupChatMentionUserModel } from './GroupChatMentionUserModel'
import { GroupChatMessageContentType } from './GroupChatMessageContentType'
import { GroupChatMessageModel, ZorviLoadingStatus } from './GroupChatMessageModel'
import { GroupChatMessageType, toMemberMessageType } from './GroupChatMessageType'
import { MessageFields } from './MessageFields'

const chatEvent = 'group_chat'
const loadingEvent = 'loading'
const noticeEvent = 'group_custom_noti'

/** Parses a message from the messaging service. Undefined if a conversation neither shows it nor reacts to it. */
export function parseMessage(message: ImMessage): GroupChatMessageModel | undefined {
  const fields = parseMessageFields(message)
  if (!fields) return undefined
  const model = new GroupChatMessageModel(fields)
  // These values come from the service's envelope and not from the JSON, so the sender's data
  // can't set them.
  model.imMessageId = message.id
  model.imConversationId = message.conversationId
  model.imOrder = message.order
  model.imServerTime = message.serverTime
  model.sendStatus = message.status
  // Either sign is enough: the event itself, or a loading status inside an ordinary chat message.
  model.isLoadingSignal =
    message.body.event === loadingEvent || model.loading_status !== ZorviLoadingStatus.noLoading
  return model
}

/** Much faster than `parseMessage`, for code that only needs a few fields. */
export function parseMessageFields({ from, body }: ImMessage): MessageFields | undefined {
  const { app_data: backEndJson, app_customexts: memberJson, group_custom_noti: noticeJson } = body.params
  if (![chatEvent, loadingEvent, noticeEvent].includes(body.event)) return undefined
  const isFromMember = backEndJson === undefined && memberJson !== undefined
  // Members' data is accepted for chat events alone; with a loading or notice event it gives
  // undefined. `sanitizeJson` has to run before the fields are read, and it isn't applied to the
  // back end's JSON below.
  if (isFromMember) {
    const fields =
      body.event === chatEvent ? MessageFields.read(sanitizeJson(parseJsonObject(memberJson))) : undefined
    return fields && sanitizeMemberFields(fields, from)
  }
  // `app_data` takes precedence over the notice's own parameter. If both are missing, there are no
  // fields and the message is ignored.
  const fields = MessageFields.read(parseJsonObject(backEndJson ?? noticeJson))
  // The position of the spread matters: the content type before it is a default that the notice's
  // own value replaces, while the message type after it overrides whatever was sent.
  if (fields && body.event === noticeEvent) {
    // Notices may only contain a translation key and its variables.
    return {
      content_type: GroupChatMessageContentType.text,
      ...fields,
      message_type: GroupChatMessageType.system,
    }
  }
  return fields && withProductAttachment(fields)
}

/**
 * Only keeps the fields that members may write. Prevents them from sending messages as another member, the assistant or
 * the back end.
 */
function sanitizeMemberFields(fields: MessageFields, from: string): MessageFields {
  const { message_type, sender_user, payload } = fields
  // A list of what is allowed, not of what is forbidden: a field added to `MessageFields` is
  // dropped for members until it is listed here. A replaced sender has just an id, cut from the
  // account name: 'zorvi_user_ana' gives 'ana'.
  return {
    attachments: fields.attachments,
    content: fields.content,
    content_type: fields.content_type,
    created_at: fields.created_at,
    group_id: fields.group_id,
    inputType: fields.inputType,
    lang: fields.lang,
    mention_user: fields.mention_user,
    mention_users: fields.mention_users,
    message_type: toMemberMessageType(message_type),
    messageCreateTime: fields.messageCreateTime,
    parent: fields.parent,
    payload: payload && { ...payload, event_key: undefined },
    persona_info: fields.persona_info,
    sender_user: isActualSender(sender_user, from) ? sender_user : { id: from.replace(/^zorvi_user_/, '') },
    third_chat_group_id: fields.third_chat_group_id,
    version: fields.version,
  }
}

const isActualSender = (sender: GroupChatMentionUserModel | undefined, from: string) =>
  sender?.id && sender.id !== assistantId && from.endsWith(sender.id)

/**
 * The key type includes undefined so that a product without a `vtype` can be looked up; it ends as
 * `other`, like an unknown one.
 */
const attachmentCodes = new Map<string | undefined, number>([
  ['image', AttachmentCode.image],
  ['video', AttachmentCode.video],
  ['audio', AttachmentCode.audio],
  ['file', AttachmentCode.file],
])

/** Adds the assistant's result, which is described in the text, to the attachments, where views look for it. */
function withProductAttachment(fields: MessageFields): MessageFields {
  // Other actions may carry any text, so only a finished result is searched for a product.
  if (fields.assistant_action_type !== GroupAssistantActionType.generateThingEnd) return fields
  const product = parseProduct(fields.content)
  if (!product) return fields
  const { link_url, cover, vtype, conversation_id, mode } = product
  const attachment = {
    attachment_url: link_url,
    attachment_thumbail_url: cover,
    attachment_type: attachmentCodes.get(vtype) ?? AttachmentCode.other,
    id: conversation_id,
    title: fields.payload?.title,
    mode: mode?.toString(),
  }
  // Returns a copy and leaves the given fields unchanged. The result goes after the attachments
  // that the message already had.
  return { ...fields, attachments: [...(fields.attachments ?? []), attachment] }
}
