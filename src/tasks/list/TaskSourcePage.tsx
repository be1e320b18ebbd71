/*
 * Shows the tasks of one group and keeps them current while the page is open.
 * `TaskSourceController` starts with the list passed in, and update events replace it. Taps go to
 * the controller too, and the page renders again because it observes `items`.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useRef, useState } from 'react'
import { eventBus } from '../../core/EventBus'
import { S } from '../../l10n/S'
import type { GroupId } from '../../model/group/ids'
import type { TaskList } from '../../model/task/TaskList'
import { TaskListUpdatedEvent } from '../../model/task/TaskListUpdatedEvent'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { stickToBottom } from './stickToBottom'
import { TaskCard } from './TaskCard'
import { TaskSourceController } from './TaskSourceController'
import styles from './TaskSourcePage.module.css'

interface Props {
  groupId: GroupId
  /** The initial list. Updates arrive as events. */
  taskList: TaskList
}

export const TaskSourcePage = observer(function TaskSourcePage({ groupId, taskList }: Props) {
  // Created once, so expanded cards and finished tasks survive renders; a changed `taskList` prop
  // is not taken over.
  const [controller] = useState(() => new TaskSourceController(taskList))
  const list = useRef<HTMLUListElement>(null)
  useEffect(() => stickToBottom(list.current!), [])
  useEffect(
    () =>
      eventBus.on(TaskListUpdatedEvent, (event) => {
        // Events for other groups arrive here as well and must not replace this list.
        if (event.groupId === groupId) controller.replaceList(event.tasks)
      }),
    [controller, groupId],
  )
  // Keyed by `task_id`, a card stays mounted when its task moves, say from first to last on
  // finishing. The index is only the fallback for tasks without an id.
  return (
    <div className={styles.page}>
      <ComAppBar title={S.current.tasksInProgress} titleFontSize={18} titleFontWeight={500} />
      <div className={styles.scroll}>
        <ul ref={list}>
          {controller.items.map((task, index) => (
            <CommonErrorWidget key={task.task_id ?? index} resetKey={task}>
              <TaskCard
                task={task}
                timezone={controller.timezone}
                onTap={() => controller.toggleExpanded(index)}
              />
            </CommonErrorWidget>
          ))}
        </ul>
      </div>
    </div>
  )
})
