import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { taskSummary } from './taskSummary'

/** What the person reads in the bubble, which is not always the message's own text. */
export function copiedText(message: GroupChatMessageModel): string {
  const { body, content } = message
  if (body.kind === 'template') return body.name
  if (body.kind !== 'tasks') return content
  const { opening, tasks, question } = taskSummary(message)
  const lines = tasks.flatMap(({ itemIndex, title = '', content }) => [
    itemIndex === undefined ? title : `${itemIndex}. ${title}`,
    content,
  ])
  return [opening, ...lines, question].filter(Boolean).join('\n')
}
