import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { S } from '../l10n/S'
import { modeOf } from '../model/task/ProcessList'
import type { TaskList } from '../model/task/TaskList'
import { picture } from '../ui/pictures/picture'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './TaskSourceWidget.module.css'

interface Props {
  taskList: TaskList
  taskCount: number
  onTap: () => void
}

/** What the assistant has in hand, in one line, and for how long already. */
export const TaskSourceWidget = observer(function TaskSourceWidget({ taskList, taskCount, onTap }: Props) {
  const seconds = useSecondsSince(taskList.start_date)
  const [first] = taskList.process_list ?? []
  const title =
    taskCount === 1
      ? S.current.tasktypeTaskInProgress(first ? modeOf(first) : S.current.filters)
      : S.current.taskcountTasksInProgress(taskCount)
  return (
    <TapHigh className={styles.bar} onTap={onTap}>
      <img src={picture('tasks_progress')} alt="" />
      <span>{title}</span>
      <small>{seconds}s</small>
    </TapHigh>
  )
})

/** `start` is in seconds since the epoch; without it they count from now. */
function useSecondsSince(start: number | undefined): number {
  const [begin] = useState(() => (start ? start * 1000 : Date.now()))
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000)
    return () => clearInterval(timer)
  }, [])
  return Math.max(0, Math.trunc((now - begin) / 1000))
}
