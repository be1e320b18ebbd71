/*
 * Reads a group's running tasks from two lists of the same shape, and stamps each task with the
 * list that it came from, so that later code can still tell them apart.
 */
import { type Codec, type Decoded, integer, listOf, recordOf, text } from '../../core/json/Codec'
import { ProcessList } from './ProcessList'

const tasksWithMode = (taskMode: NonNullable<ProcessList['taskMode']>): Codec<ProcessList[]> =>
  listOf({
    read(value) {
      const task = ProcessList.read(value)
      // The mode comes last in the spread, so it replaces any `taskMode` already on the task. A
      // task that can't be read stays undefined.
      return task && { ...task, taskMode }
    },
  })

/** The tasks that the assistant is running for a group. */
export const TaskList = recordOf({
  process_length: integer,
  start_date: integer,
  timezone: text,
  process_list: tasksWithMode('process_list'),
  stencil_list: tasksWithMode('stencil_list'),
})
export type TaskList = Decoded<typeof TaskList>
