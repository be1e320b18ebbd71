import { completed, withoutBegunLine } from '../../core/format/completed'
import { withoutMarks } from '../../core/format/withoutMarks'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** A text of the message for where nothing can be laid out: only the assistant writes Markdown. */
export function inPlainWords(text: string, { isByAssistant, streaming_type }: GroupChatMessageModel): string {
  if (!isByAssistant) return text
  return withoutMarks(streaming_type === 0 ? completed(withoutBegunLine(text)) : text)
}
