import { stripMarkdown } from '../../src/core/format/stripMarkdown'
import { parseJsonObject } from '../../src/core/json/Codec'
import { extractContentText } from '../../src/model/message/extractContentText'
import { GroupAssistantActionType } from '../../src/model/message/GroupAssistantActionType'
import { AttachmentCode } from '../../src/model/message/GroupChatAttachmentsModel'
import { ContentType, isTaskStep, type MessagePayload, MessageType } from '../groups/MessagePayload'
import { translateAppText } from './translateAppText'

const { generateThingEnd, templateEnd } = GroupAssistantActionType

const silentTypes: unknown[] = [MessageType.system, MessageType.scene_transfer]

/** Pictures, films and sounds go by what they are, whatever their files are called; by the code of the attachment. */
const attachmentTextKeys: Record<number, string> = {
  [AttachmentCode.image]: 'image',
  [AttachmentCode.video]: 'video',
  [AttachmentCode.audio]: 'audio',
}

const maxTextLength = 300

/** What a notice says of the message, in the language of whoever gets it; empty when it needs none. */
export function notificationText(message: MessagePayload, language: string): string {
  const { assistant_action_type: action, attachments = [], content = '', payload } = message
  if (silentTypes.includes(message.message_type) || isTaskStep(message)) return ''
  // Whoever is welcomed is there.
  if (message.content_type === ContentType.welcomeToZorvi) return ''
  const title = String(payload?.title ?? '')
  if (action === generateThingEnd) return title
  if (action === templateEnd) return translateAppText(language, 'filters')
  const written = extractContentText(content)
  // Only the assistant writes Markdown: whatever is its own has an action, also where somebody has passed it on.
  const text = (action === undefined ? written.trim() : stripMarkdown(written)) || title
  const [file] = attachments
  if (text || !file) return text.slice(0, maxTextLength)
  const name = attachmentTextKeys[Number(file.attachment_type)]
  return name
    ? translateAppText(language, name)
    : String(file.file_name || translateAppText(language, 'file')).slice(0, maxTextLength)
}

/** A small picture of what was sent, or of what the assistant has made. */
export function notificationImage({
  assistant_action_type,
  attachments = [],
  content,
}: MessagePayload): string {
  const made = assistant_action_type === generateThingEnd ? parseJsonObject(content)?.cover : undefined
  const photo = attachments.find(({ attachment_type: code }) => code === AttachmentCode.image)
  return String(made || photo?.attachment_thumbail_url || '')
}
