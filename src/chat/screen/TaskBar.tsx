import { observer } from 'mobx-react-lite'
import { openTaskSourcePage } from '../../tasks/openTaskSourcePage'
import { TaskSourceWidget } from '../../tasks/TaskSourceWidget'
import { useConversation } from './Conversation'

/** Above the composer, while the assistant is at work for the group. */
export const TaskBar = observer(function TaskBar() {
  const { processLength, processList } = useConversation().controller.tasks
  if (processLength === 0) return null
  return (
    <TaskSourceWidget
      taskList={processList}
      taskCount={processLength}
      onTap={() => openTaskSourcePage(processList)}
    />
  )
})
