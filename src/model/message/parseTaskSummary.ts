import { S } from '../../l10n/S'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { type PendingTaskModel, pendingTasks } from './PendingTaskModel'

interface TaskSummary {
  intro: string
  tasks: PendingTaskModel[]
  /** Asks how to proceed. Empty if there are no tasks. */
  question: string
}

/** The tasks that the group has agreed on, or all pending tasks, with the assistant's text before and after them. */
export function parseTaskSummary(message: GroupChatMessageModel): TaskSummary {
  const tasks = pendingTasks(message)
  const listsPendingTasks =
    message.assistant_action_type === GroupAssistantActionType.viewPendingTasks &&
    message.translation !== undefined
  if (tasks.length === 0) {
    const intro = listsPendingTasks
      ? S.current.noPendingTasksFoundAllTasksHaveBeenCompleted
      : S.current
          .atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny
    return { intro, tasks, question: '' }
  }
  return listsPendingTasks
    ? {
        intro: message.content,
        tasks,
        question: S.current.youCanExecuteModifyOrRemoveHowWouldYouLikeToProceed,
      }
    : {
        intro: S.current.okayIllSummarizeTheConsensusTasks,
        tasks,
        question: S.current.doYouWantToExecuteTheseTasks,
      }
}
