import { type Decoded, flag, integer, parseJsonObject, recordOf, text } from '../../core/json/Codec'
import { SearchType } from '../product/SearchType'

/** A long-running task of the assistant. */
export const ProcessList = recordOf({
  group_id: text,
  artifact_id: text,
  task_id: text,
  title: text,
  item_index: integer,
  /** JSON string with the task's "mode", a `SearchType`. */
  remark: text,
  update_at: text,
  updated_at: text,
  message_id: text,
  id: text,
  user_id: text,
  content: text,
  status: integer,
  created_at: text,
  /** Template tasks have this instead of `created_at`. */
  create_at: text,
  /** Identifies the stream of the task's progress. */
  conversation_id: text,
  is_expand: flag,
})
export type ProcessList = Decoded<typeof ProcessList> & {
  /** A regular task, or one that runs a template. */
  taskMode?: 'process_list' | 'stencil_list'
  /** The back end no longer lists the task. */
  isFinished?: boolean
}

/** The task's `SearchType`. Defaults to research if `remark` contains no valid one. */
export function getTaskType(task: ProcessList): number {
  if (task.taskMode !== 'process_list') return SearchType.aiDesign
  const mode = getRawTaskType(task)
  const searchType = typeof mode === 'string' && mode.trim() !== '' ? Number(mode) : mode
  return integer.read(searchType) ?? SearchType.research
}

export const getRawTaskType = ({ remark }: ProcessList): unknown => parseJsonObject(remark)?.mode
