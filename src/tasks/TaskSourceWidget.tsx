/*
 * Shows a bar that names the running task, or counts them if `taskCount` isn't 1, and hands taps
 * to its parent. The seconds next to it are counted from a start time chosen at the first render.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../l10n/S'
import type { TaskList } from '../model/task/TaskList'
import { taskTypeLabel } from '../model/task/taskTypeLabel'
import { serverClock } from '../platform/serverClock'
import { svgUrl } from '../ui/pictures/svgUrl'
import { useSecondsSince } from '../ui/screen/useSecondsSince'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './TaskSourceWidget.module.css'

interface Props {
  taskList: TaskList
  taskCount: number
  onTap: () => void
}

/** Sums up the running tasks in one line, with the elapsed time. */
export const TaskSourceWidget = observer(function TaskSourceWidget({ taskList, taskCount, onTap }: Props) {
  // `start_date` is in seconds: 1700000000 becomes 1700000000000 ms. Without one, counting starts
  // now. Kept as state, so later lists don't move it.
  const [startTime] = useState(() => (taskList.start_date ? taskList.start_date * 1000 : serverClock.now()))
  const [firstTask] = taskList.process_list ?? []
  const title =
    taskCount === 1
      ? S.current.tasktypeTaskInProgress(firstTask ? taskTypeLabel(firstTask) : S.current.filters)
      : S.current.taskcountTasksInProgress(taskCount)
  return (
    <TapHigh className={styles.bar} onTap={onTap}>
      <img src={svgUrl('tasks_progress')} alt="" />
      <span>{title}</span>
      <small>{useSecondsSince(startTime)}s</small>
    </TapHigh>
  )
})
