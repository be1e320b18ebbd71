import {
  type Codec,
  coercedText,
  type Decoded,
  listOf,
  parseJsonObject,
  recordOf,
  text,
} from '../../core/json/Codec'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'

/** A number, or a text that is one. */
const integerOrNumericText: Codec<number> = {
  read: (value) => (/^\d+$/.test(coercedText.read(value) ?? '') ? Number(value) : undefined),
}

const taskRecord = recordOf({ title: text, content: text, item_index: integerOrNumericText })
const tasks = listOf(taskRecord)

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
    return parseTasks(parseList(coercedText.read(variables.task_items)))
  }
  const { add_task_items: added, update_task_items: changed } = parseJsonObject(rawContent) ?? {}
  return [...parseTasks(added), ...parseTasks(changed)]
}

const parseTasks = (list: unknown): PendingTaskModel[] =>
  (tasks.read(list) ?? []).map(({ item_index: itemIndex, ...task }: Decoded<typeof taskRecord>) => ({
    ...task,
    itemIndex,
  }))

/** Null when the text holds no JSON. */
function parseList(json = '[]'): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return null
  }
}
