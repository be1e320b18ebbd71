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
 * Streams the assistant's progress on a task until it is done. After a disconnect, send the request again: the stream
 * may start over or continue.
 */
export const streamTaskProgress = endpoint('POST', '/api/resume/chat/stream/:conversation_id', {
  conversation_id: text,
})

/**
 * Sends a message to a running task and streams the assistant's reaction. `streamTaskProgress` keeps streaming the rest.
 * The app only uses this endpoint to confirm that the assistant may continue.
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

/** The progress of a finished task, newest message first. */
export const getFinishedTaskSteps = endpoint(
  'GET',
  '/api/conversations/:conversation_id/dialogue',
  { conversation_id: text },
  recordOf({ messages: required(listOf(strictly(HistoryMessage))) }),
)
