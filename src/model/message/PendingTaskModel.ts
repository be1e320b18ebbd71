/*
 * Collects the assistant's tasks from one of two places: the JSON string in the translation's
 * variables for a list of pending tasks, or else the JSON in the message's raw text. Both go
 * through `parseTasks`, which yields an empty list for anything that isn't a list.
 */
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

/** An integer, or a string of digits. */
const integerOrNumericText: Codec<number> = {
  // The pattern is tested first because `Number('')` would be 0. So '12' gives 12, and '' or
  // 'first' gives undefined.
  read: (value) => (/^\d+$/.test(coercedText.read(value) ?? '') ? Number(value) : undefined),
}

const taskRecord = recordOf({ title: text, content: text, item_index: integerOrNumericText })
const tasks = listOf(taskRecord)

export interface PendingTaskModel {
  title?: string | undefined
  content?: string | undefined
  itemIndex?: number | undefined
}

/** The tasks in a summary by the assistant: new tasks first, then changed ones. */
export function pendingTasks(message: GroupChatMessageModel): PendingTaskModel[] {
  const { assistant_action_type: action, rawContent, translation } = message
  const { variables } = translation ?? {}
  if (action === GroupAssistantActionType.viewPendingTasks && variables) {
    // If `task_items` reads as undefined, the default of `parseList` applies, which gives no
    // tasks.
    return parseTasks(parseList(coercedText.read(variables.task_items)))
  }
  const { add_task_items: newTasks, update_task_items: changedTasks } = parseJsonObject(rawContent) ?? {}
  return [...parseTasks(newTasks), ...parseTasks(changedTasks)]
}

const parseTasks = (list: unknown): PendingTaskModel[] =>
  (tasks.read(list) ?? []).map(({ item_index: itemIndex, ...task }: Decoded<typeof taskRecord>) => ({
    ...task,
    itemIndex,
  }))

/** Null if the JSON is invalid. */
function parseList(json = '[]'): unknown {
  try {
    return JSON.parse(json)
  } catch {
    return null
  }
}
