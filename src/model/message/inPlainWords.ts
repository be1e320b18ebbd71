import { withoutMarks } from '../../core/format/withoutMarks'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** A text of the message for where nothing can be laid out: only the assistant writes Markdown. */
export const inPlainWords = (
  text: string,
  { isByAssistant, streaming_type }: GroupChatMessageModel,
): string => (isByAssistant ? withoutMarks(text, streaming_type === 0) : text)
