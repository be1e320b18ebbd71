import { withoutMarks } from '../../ui/markdown/withoutMarks'
import { assistantId } from './GroupChatMentionUserModel'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** A text of the message for where nothing can be laid out: only the assistant writes Markdown. */
export const inPlainWords = (text: string, { sender_user }: GroupChatMessageModel): string =>
  sender_user?.id === assistantId ? withoutMarks(text) : text
