/*
 * Converts a template's prompt, its text and whether that may be edited, from JSON and back, with
 * `isEditable` stored under `is_editable`.
 */
import { JsonFields } from '../../core/json/JsonFields'
import { withNulls } from '../../core/json/withNulls'

export interface Prompt {
  content?: string
  isEditable?: boolean
}

export const Prompt = {
  fromJson(json: unknown): Prompt {
    const fields = new JsonFields(json)
    return { content: fields.text('content'), isEditable: fields.flag('is_editable') }
  },

  toJson(prompt: Prompt) {
    return withNulls({ content: prompt.content, is_editable: prompt.isEditable })
  },
}
