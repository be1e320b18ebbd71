/*
 * Pushes a page that lists the sources of one `taskList`; its module is loaded when the page first
 * renders.
 */
import { lazy } from 'react'
import { navigator } from '../core/navigator/Navigator'
import type { TaskList } from '../model/task/TaskList'

/**
 * `lazy` expects a default export, hence the wrapped named one.
 */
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
