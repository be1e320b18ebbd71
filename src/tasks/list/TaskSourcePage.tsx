import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { modeOf } from '../../model/task/ProcessList'
import type { TaskList } from '../../model/task/TaskList'
import { picture } from '../../ui/pictures/picture'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import styles from './TaskSourcePage.module.css'

export const TaskSourcePage = observer(function TaskSourcePage({ taskList }: { taskList: TaskList }) {
  const tasks = [...(taskList.process_list ?? []), ...(taskList.stencil_list ?? [])]
  return (
    <>
      <ComAppBar title={S.current.tasksInProgress} />
      <ul className={styles.tasks}>
        {tasks.map((task) => (
          <li key={task.task_id}>
            <img src={picture('tasks_progress')} alt="" />
            <span>{modeOf(task)}</span>
          </li>
        ))}
      </ul>
    </>
  )
})
