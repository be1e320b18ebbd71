import { call } from '../../core/api/call'
import {
  anything,
  flag,
  integer,
  listOf,
  object,
  recordOf,
  required,
  strictly,
  text,
} from '../../core/json/Codec'
import { HistoryMessage } from '../answer/HistoryMessage'
import { groupId } from '../group/ids'
import { TaskList } from './TaskList'

export const getProcessList = call(
  'POST',
  '/api/group_chat/get_process_list',
  { group_id: groupId },
  TaskList,
)

/**
 * Streams how the assistant works on a task: always everything from the beginning, and then what comes. The events are
 * numbered (`id: 1`, `id: 2`, …), so that whoever was cut off can ask again and skip what it knows. The stream ends
 * when the work does.
 */
export const resumeStream = call('POST', '/api/resume/chat/stream/:conversation_id', {
  conversation_id: text,
})

/**
 * Says something within a task, and streams what comes after, under the same numbers as `resumeStream`. The app only
 * gives the go-ahead that the assistant has asked for; giving it twice is giving it once.
 */
export const chatStream = call('POST', '/api/chat/stream', {
  messages: listOf(recordOf({ id: text, role: text, type: text, content: required(text) })),
  docs: listOf(anything),
  conversation_id: text,
  /** A `SearchType`. */
  mode: integer,
  is_doc_changed: flag,
  is_cooperation: flag,
  cooperation_comment_ids: listOf(anything),
  debug: flag,
  from_button: flag,
  mask_images: object,
})

/** How a finished task was done, the last message first. */
export const getDialogue = call(
  'GET',
  '/api/conversations/:conversation_id/dialogue',
  { conversation_id: text },
  recordOf({ messages: required(listOf(strictly(HistoryMessage))) }),
)
