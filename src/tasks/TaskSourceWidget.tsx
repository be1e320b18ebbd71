import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../l10n/S'
import { modeOf } from '../model/task/modeOf'
import type { TaskList } from '../model/task/TaskList'
import { serviceClock } from '../platform/serviceClock'
import { picture } from '../ui/pictures/picture'
import { useSeconds } from '../ui/screen/useSeconds'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './TaskSourceWidget.module.css'

interface Props {
  taskList: TaskList
  taskCount: number
  onTap: () => void
}

/** What the assistant has in hand, in one line, and for how long already. */
export const TaskSourceWidget = observer(function TaskSourceWidget({ taskList, taskCount, onTap }: Props) {
  const [begin] = useState(() => (taskList.start_date ? taskList.start_date * 1000 : serviceClock.now()))
  const [first] = taskList.process_list ?? []
  const title =
    taskCount === 1
      ? S.current.tasktypeTaskInProgress(first ? modeOf(first) : S.current.filters)
      : S.current.taskcountTasksInProgress(taskCount)
  return (
    <TapHigh className={styles.bar} onTap={onTap}>
      <img src={picture('tasks_progress')} alt="" />
      <span>{title}</span>
      <small>{useSeconds(begin)}s</small>
    </TapHigh>
  )
})
