import { stripMarkdown } from '../../core/format/stripMarkdown'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** A text of the message for where nothing can be laid out: only the assistant writes Markdown. */
export const toPlainText = (
  text: string,
  { isByAssistant, streaming_type }: GroupChatMessageModel,
): string => (isByAssistant ? stripMarkdown(text, streaming_type === 0) : text)
