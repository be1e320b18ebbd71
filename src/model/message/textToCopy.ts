import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { parseTaskSummary } from './parseTaskSummary'

/** The text as shown in the bubble, which can differ from the message's own text. */
export function textToCopy(message: GroupChatMessageModel): string {
  const { body, content } = message
  if (body.kind === 'template') return body.name
  if (body.kind !== 'tasks') return content
  const { intro, tasks, question } = parseTaskSummary(message)
  const lines = tasks.flatMap(({ itemIndex, title = '', content }) => [
    itemIndex === undefined ? title : `${itemIndex}. ${title}`,
    content,
  ])
  return [intro, ...lines, question].filter(Boolean).join('\n')
}
