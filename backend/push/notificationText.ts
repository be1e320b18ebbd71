import { markdownToPreview } from '../../src/core/format/markdownToPreview'
import { parseJsonObject } from '../../src/core/json/Codec'
import { extractContentText } from '../../src/model/message/extractContentText'
import { GroupAssistantActionType } from '../../src/model/message/GroupAssistantActionType'
import { AttachmentCode } from '../../src/model/message/GroupChatAttachmentsModel'
import {
  ContentType,
  isTaskProgressMessage,
  type MessagePayload,
  MessageType,
} from '../groups/MessagePayload'
import { translateAppText } from './translateAppText'

const { generateThingEnd, templateEnd } = GroupAssistantActionType

const silentTypes: unknown[] = [MessageType.system, MessageType.scene_transfer]

/** Photos, videos and voice messages are described by their type instead of their file name. */
const attachmentTextKeys: Record<number, string> = {
  [AttachmentCode.image]: 'image',
  [AttachmentCode.video]: 'video',
  [AttachmentCode.audio]: 'audio',
}

const maxTextLength = 300

/** Notification text for a message, in the recipient's language. Empty if the message needs no notification. */
export function notificationText(message: MessagePayload, language: string): string {
  const { assistant_action_type: action, attachments = [], content = '', payload } = message
  if (silentTypes.includes(message.message_type) || isTaskProgressMessage(message)) return ''
  // New members see the welcome message when they join.
  if (message.content_type === ContentType.welcomeToZorvi) return ''
  const title = String(payload?.title ?? '')
  if (action === generateThingEnd) return title
  if (action === templateEnd) return translateAppText(language, 'filters')
  const contentText = extractContentText(content)
  // Only the assistant writes Markdown. Its messages have an action type, which stays when users forward them.
  const text = (action === undefined ? contentText.trim() : markdownToPreview(contentText)) || title
  const [file] = attachments
  if (text || !file) return text.slice(0, maxTextLength)
  const textKey = attachmentTextKeys[Number(file.attachment_type)]
  return textKey
    ? translateAppText(language, textKey)
    : String(file.file_name || translateAppText(language, 'file')).slice(0, maxTextLength)
}

/** Thumbnail of an attached photo, or the cover of what the assistant has created. */
export function notificationImage({
  assistant_action_type,
  attachments = [],
  content,
}: MessagePayload): string {
  const cover = assistant_action_type === generateThingEnd ? parseJsonObject(content)?.cover : undefined
  const photo = attachments.find(({ attachment_type: code }) => code === AttachmentCode.image)
  return String(cover || photo?.attachment_thumbail_url || '')
}
