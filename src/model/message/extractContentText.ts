import { isObject, parseJsonObject } from '../../core/json/Codec'

/** Readable text of a message whose content may be JSON with tasks or a link. */
export function extractContentText(content: string): string {
  const { add_task_items, update_task_items, link_content } = parseJsonObject(content) ?? {}
  if (Array.isArray(add_task_items) && add_task_items.length > 0)
    return joinItemContents(add_task_items) || content
  if (typeof link_content === 'string') return link_content
  return joinItemContents(update_task_items) || content
}

function joinItemContents(items: unknown): string {
  if (!Array.isArray(items)) return ''
  return items
    .flatMap((item) => (isObject(item) && typeof item.content === 'string' ? [item.content] : []))
    .join('；')
}
