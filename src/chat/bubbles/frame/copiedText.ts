/*
 * Works out the text to copy from a message: the template's name for a shared template, the
 * content for ordinary messages, and for a task summary its parts put together line by line.
 */
import { GroupChatMessageContentType } from '../../../model/message/GroupChatMessageContentType'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'
import { isTaskSummary, taskSummary } from '../tasks/taskSummary'

/** What the person reads in the bubble, which is not always the message's own text. */
export function copiedText(message: GroupChatMessageModel): string {
  if (message.content_type === GroupChatMessageContentType.shareTemplate) {
    return message.payload?.template_name ?? ''
  }
  if (!isTaskSummary(message)) return message.content
  const { opening, tasks, question } = taskSummary(message)
  // A task with index 2, title "Book" and content "Today" gives the lines "2. Book" and "Today".
  // Empty lines are filtered out before the join.
  const lines = tasks.flatMap(({ itemIndex, title = '', content }) => [
    itemIndex === undefined ? title : `${itemIndex}. ${title}`,
    content,
  ])
  return [opening, ...lines, question].filter(Boolean).join('\n')
}
