import { type Decoded, flag, integer, parseJsonObject, recordOf, text } from '../../core/json/Codec'
import { SearchType } from '../product/SearchType'

/** A task of the assistant that takes a while. */
export const ProcessList = recordOf({
  group_id: text,
  artifact_id: text,
  task_id: text,
  title: text,
  item_index: integer,
  /** JSON text with the task's "mode", a `SearchType`. */
  remark: text,
  update_at: text,
  updated_at: text,
  message_id: text,
  id: text,
  user_id: text,
  content: text,
  status: integer,
  created_at: text,
  /** Of a template's task, in place of `created_at`. */
  create_at: text,
  /** The conversation in which its answer can be followed. */
  conversation_id: text,
  is_expand: flag,
})
export type ProcessList = Decoded<typeof ProcessList> & {
  /** A task of the assistant's own, or one that a template runs. */
  taskMode?: 'process_list' | 'stencil_list'
  /** The back end no longer lists it. */
  isFinished?: boolean
}

/** The `SearchType` under which the task's answer is followed. */
export function taskSearchType(task: ProcessList): number {
  if (task.taskMode !== 'process_list') return SearchType.aiDesign
  const mode = parseTaskMode(task)
  const code = typeof mode === 'string' && mode.trim() !== '' ? Number(mode) : mode
  return integer.read(code) ?? SearchType.research
}

export const parseTaskMode = ({ remark }: ProcessList): unknown => parseJsonObject(remark)?.mode
