import { ApiProvider } from '../../core/ApiProvider'
import type { ImGroupId } from '../../model/group/ids'
import { AttachmentCode, type GroupChatAttachmentsModel } from '../../model/message/GroupChatAttachmentsModel'
import { assistantId, type GroupChatMentionUserModel } from '../../model/message/GroupChatMentionUserModel'
import { GroupChatMessageContentType } from '../../model/message/GroupChatMessageContentType'
import { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import { GroupChatMessageType } from '../../model/message/GroupChatMessageType'
import type { MessageAtModel } from '../../model/message/MessageAtModel'
import type { MessageFields } from '../../model/message/MessageFields'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { serverClock } from '../../platform/serverClock'

/** Content of the composer. */
export interface ComposerContent {
  text: string
  files?: readonly MessageUploadModel[]
  mentions?: readonly MessageAtModel[]
}

export interface Recipient {
  imGroupId: ImGroupId
  /** The user's private group with the assistant, which answers there without being mentioned. */
  isZorviGroup: boolean
}

/** Creates the message to send. Returns undefined if the composer is empty. */
export function composeMessage(
  { text, files = [], mentions = [] }: ComposerContent,
  quoted: GroupChatMessageModel | undefined,
  sender: GroupChatMentionUserModel,
  { imGroupId, isZorviGroup }: Recipient,
): GroupChatMessageModel | undefined {
  const content = text.trim() === '' ? '' : text
  if (content === '' && files.length === 0) return undefined

  const now = new Date(uniqueTimestamp())
  const isToAssistant = isZorviGroup || mentions.some(({ id }) => id === assistantId)
  const message = new GroupChatMessageModel({
    attachments: files.map(toAttachment),
    content,
    content_type:
      files.length === 0
        ? GroupChatMessageContentType.text
        : content === ''
          ? GroupChatMessageContentType.file
          : GroupChatMessageContentType.textAndFile,
    created_at: toLocalIsoString(now),
    group_id: quoted?.group_id,
    message_type: quoted
      ? GroupChatMessageType.reply
      : isToAssistant
        ? GroupChatMessageType.atAssistant
        : mentions.length > 0
          ? GroupChatMessageType.atMember
          : GroupChatMessageType.chat,
    lang: ApiProvider.getLanguageCode(),
    sender_user: sender,
    parent: quoted && toQuotedMessage(quoted),
    third_chat_group_id: imGroupId,
    messageCreateTime: String(now.getTime()),
    mention_users: mentions.length > 0 ? mentions.map(({ id, name }) => ({ id, username: name })) : undefined,
    version: '2.0',
  })
  message.imConversationId = imGroupId
  message.imServerTime = now.getTime()
  message.sendStatus = 'create'
  return message
}

const toAttachment = ({
  fileUrl,
  thumbnailUrl,
  name,
  size,
}: MessageUploadModel): GroupChatAttachmentsModel => ({
  attachment_url: fileUrl,
  attachment_thumbail_url: thumbnailUrl,
  attachment_type: AttachmentCode.image,
  file_name: name,
  size,
})

/** Reduces a message to the fields that its preview in a reply needs. */
function toQuotedMessage(message: GroupChatMessageModel): MessageFields {
  const { id, sender_user, assistant_action_type, content_type, payload, attachments, rawContent } = message
  // An unsent message has no back-end id yet, only the messaging service's id.
  const commonFields = {
    id,
    third_message_id: message.imMessageId,
    // Don't reveal the nickname that the user has given the sender.
    sender_user: sender_user && { ...sender_user, user_remark: undefined },
    assistant_action_type,
    content_type,
  }
  if (message.body.kind === 'template') return { ...commonFields, payload }
  return { ...commonFields, attachments: attachments?.map(toQuotedAttachment), content: rawContent }
}

/** Only images and audio keep their type, thumbnail and size. */
function toQuotedAttachment(attachment: GroupChatAttachmentsModel): GroupChatAttachmentsModel {
  const { attachment_type: type } = attachment
  if (type === AttachmentCode.image || type === AttachmentCode.audio) return attachment
  const { attachment_thumbail_url, attachment_type, size, attachment_aigc_url, ...rest } = attachment
  return rest
}

let lastTimestamp = 0

/**
 * Never returns the same timestamp twice, because the app uses it to recognize its own messages when they are echoed.
 */
function uniqueTimestamp(): number {
  const now = serverClock.now()
  // If the clock was set back by a second or more, go on with the new time.
  const isTaken = lastTimestamp >= now && lastTimestamp < now + 1000
  lastTimestamp = isTaken ? lastTimestamp + 1 : now
  return lastTimestamp
}

/** Local time without a time zone, as in the messages of all clients. */
const toLocalIsoString = (time: Date) =>
  new Date(time.getTime() - time.getTimezoneOffset() * 60_000).toISOString().slice(0, -1)
