/*
 * Defines a task item and its conversion from the back end's JSON, with snake_case keys turned
 * into camelCase fields. The interface and the object share a name, so one import serves as both
 * type and parser.
 */
import { JsonFields } from '../../core/json/JsonFields'

/** One of the user's own conversations with the assistant, in which it has done a task. */
export interface HomeTaskItem {
  id: string
  title: string
  summary: string
  createdAt: Date
  updatedAt: Date
  favoured: boolean
  conversationId: string
  kind: string
  snippet: string
  messageId: string
}

export const HomeTaskItem = {
  fromJson(json: unknown): HomeTaskItem {
    const fields = new JsonFields(json)
    // Missing texts become empty strings, even `id`, so callers can't rely on it being filled.
    const text = (key: string) => fields.text(key) ?? ''
    return {
      id: text('id'),
      title: text('title'),
      summary: text('summary'),
      createdAt: dateIn(fields, 'created_at'),
      updatedAt: dateIn(fields, 'updated_at'),
      favoured: fields.flag('favoured') ?? false,
      conversationId: text('conversation_id'),
      kind: text('kind'),
      snippet: text('snippet'),
      messageId: text('message_id'),
    }
  },
}

function dateIn(fields: JsonFields, key: string): Date {
  const text = fields.text(key)
  // A missing date counts as now. One that can't be parsed, such as "soon", makes `fromJson` throw
  // instead of returning an item with an invalid date.
  const date = text === undefined ? new Date() : new Date(text)
  if (Number.isNaN(date.getTime())) throw new TypeError(`"${key}" is no date: ${text}`)
  return date
}
