import { markdownToPreview } from '../../core/format/markdownToPreview'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** Removes Markdown from the assistant's texts. Members' texts are always plain. */
export const toPlainText = (
  text: string,
  { isByAssistant, streaming_type }: GroupChatMessageModel,
): string => {
  const isStreaming = streaming_type === 0
  return isByAssistant ? markdownToPreview(text, isStreaming) : text
}
