import { S } from '../../l10n/S'
import { GroupAssistantActionType } from './GroupAssistantActionType'
import type { GroupChatMessageModel } from './GroupChatMessageModel'
import { type PendingTaskModel, pendingTasks } from './PendingTaskModel'

interface TaskSummary {
  intro: string
  tasks: PendingTaskModel[]
  /** What the assistant offers to do; empty when there are no tasks. */
  question: string
}

/** The tasks that the group has agreed on, or those that still wait, and what the assistant says of them. */
export function taskSummary(message: GroupChatMessageModel): TaskSummary {
  const tasks = pendingTasks(message)
  const isList =
    message.assistant_action_type === GroupAssistantActionType.viewPendingTasks &&
    message.translation !== undefined
  if (tasks.length === 0) {
    const intro = isList
      ? S.current.noPendingTasksFoundAllTasksHaveBeenCompleted
      : S.current
          .atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny
    return { intro, tasks, question: '' }
  }
  return isList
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
