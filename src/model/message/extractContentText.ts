import { isObject, parseJsonObject } from '../../core/json/Codec'

/** The text of a quoted message, readable also where it is a list of tasks or a link, as JSON. */
export function extractContentText(text: string): string {
  const { add_task_items, update_task_items, link_content } = parseJsonObject(text) ?? {}
  if (Array.isArray(add_task_items) && add_task_items.length > 0)
    return joinItemContents(add_task_items) || text
  if (typeof link_content === 'string') return link_content
  return joinItemContents(update_task_items) || text
}

function joinItemContents(items: unknown): string {
  if (!Array.isArray(items)) return ''
  return items
    .flatMap((item) => (isObject(item) && typeof item.content === 'string' ? [item.content] : []))
    .join('；')
}
