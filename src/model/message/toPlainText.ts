import { stripMarkdown } from '../../core/format/stripMarkdown'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** Removes Markdown from the assistant's texts. Members' texts are always plain. */
export const toPlainText = (
  text: string,
  { isByAssistant, streaming_type }: GroupChatMessageModel,
): string => {
  const isStreaming = streaming_type === 0
  return isByAssistant ? stripMarkdown(text, isStreaming) : text
}
