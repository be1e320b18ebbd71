import { endpoint } from '../../core/api/endpoint'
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

export const getRunningTasks = endpoint(
  'POST',
  '/api/group_chat/get_process_list',
  { group_id: groupId },
  TaskList,
)

/**
 * Streams how the assistant works on a task, until the work is done. Who was cut off asks again: the answer may start
 * over or go on.
 */
export const resumeTaskStream = endpoint('POST', '/api/resume/chat/stream/:conversation_id', {
  conversation_id: text,
})

/**
 * Says something within a task, and streams what the assistant does about it, while `resumeStream` tells the rest. The
 * app only gives the go-ahead that the assistant has asked for.
 */
export const sendTaskMessage = endpoint('POST', '/api/chat/stream', {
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
export const getTaskHistory = endpoint(
  'GET',
  '/api/conversations/:conversation_id/dialogue',
  { conversation_id: text },
  recordOf({ messages: required(listOf(strictly(HistoryMessage))) }),
)
