import { lazy } from 'react'
import type { TaskList } from '../chat/model/TaskList'
import { navigator } from '../core/navigator/Navigator'

const TaskSourcePage = lazy(() =>
  import('./list/TaskSourcePage').then((module) => ({ default: module.TaskSourcePage })),
)

/** The assistant's tasks for a group, one by one. */
export function openTaskSourcePage(taskList: TaskList): void {
  void navigator.push({
    name: '/TaskSourcePage',
    kind: 'page',
    render: () => <TaskSourcePage taskList={taskList} />,
  })
}
