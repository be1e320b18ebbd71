import { observer } from 'mobx-react-lite'
import { useConversation } from '../conversation/Conversation'
import { runningTasksPage } from '../routes/pages'
import { TaskSourceWidget } from '../tasks/TaskSourceWidget'

/** Shown above the composer while the assistant is working on tasks for the group. */
export const RunningTasksBar = observer(function RunningTasksBar() {
  const { controller, group } = useConversation()
  const { processLength, processList } = controller.tasks
  if (processLength === 0) return null
  return (
    <TaskSourceWidget
      taskList={processList}
      taskCount={processLength}
      onTap={() => void runningTasksPage.open({ groupId: group.groupId ?? '', taskList: processList })}
    />
  )
})
