import { anyAsText, type Codec, type Decoded, listOf, objectIn, recordOf, text } from '../../core/json/Codec'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** A number, or a text that is one. */
const place: Codec<number> = {
  read: (value) => (/^\d+$/.test(anyAsText.read(value) ?? '') ? Number(value) : undefined),
}

const shape = recordOf({ title: text, content: text, item_index: place })
const tasks = listOf(shape)

export interface PendingTaskModel {
  title?: string | undefined
  content?: string | undefined
  itemIndex?: number | undefined
}

/** The tasks in a summary by the assistant: first the new ones, then those that have changed. */
export function pendingTasks(message: GroupChatMessageModel): PendingTaskModel[] {
  const { assistant_action_type: action, rawContent, translation } = message
  const { variables } = translation ?? {}
  if (action === GroupAssistantActionType.viewPendingTasks && variables) {
    return read(listIn(anyAsText.read(variables.task_items)))
  }
  const { add_task_items: added, update_task_items: changed } = objectIn(rawContent) ?? {}
  return [...read(added), ...read(changed)]
}

const read = (list: unknown): PendingTaskModel[] =>
  (tasks.read(list) ?? []).map(({ item_index: itemIndex, ...task }: Decoded<typeof shape>) => ({
    ...task,
    itemIndex,
  }))

/** Null when the text holds no JSON. */
function listIn(json = '[]'): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return null
  }
}
