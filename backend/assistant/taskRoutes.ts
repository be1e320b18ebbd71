import { getRunningTasks } from '../../src/model/task/taskEndpoints'
import type { Backend } from '../Backend'
import { isMember } from '../groups/Groups'
import { HttpError } from '../HttpError'
import { serve } from '../serve'
import type { RunningTasks, Task } from './RunningTasks'

export function taskRoutes(backend: Backend, tasks: RunningTasks): void {
  serve(backend, getRunningTasks, ({ group_id }, { id }) => {
    const group = backend.groups.byId(group_id)
    if (!group || !isMember(group, id)) {
      throw new HttpError(404, 'You are not a member of this group.')
    }
    const running = tasks.inGroup(group.id).filter(({ startMessageId }) => startMessageId)
    const recordsOf = (kind: Task['kind']) => running.filter((task) => task.kind === kind).map(toTaskRecord)
    return {
      success: true,
      process_length: running.length,
      start_date: Math.floor(Math.min(Date.now(), ...running.map((task) => task.startedAt)) / 1000),
      timezone: 'UTC',
      process_list: recordsOf('product'),
      stencil_list: recordsOf('template'),
    }
  })
}

function toTaskRecord(task: Task, index: number) {
  // Without a time zone, which the response has in `timezone`.
  const startedAt = new Date(task.startedAt).toISOString().slice(0, -1)
  return {
    id: task.id,
    task_id: task.id,
    group_id: task.groupId,
    user_id: task.userId,
    message_id: task.startMessageId,
    conversation_id: task.conversationId,
    artifact_id: task.conversationId,
    title: task.title,
    content: task.title,
    remark: JSON.stringify({ mode: task.mode }),
    item_index: index + 1,
    status: 1,
    updated_at: startedAt,
    is_expand: false,
    ...(task.kind === 'product' ? { created_at: startedAt } : { create_at: startedAt }),
  }
}
