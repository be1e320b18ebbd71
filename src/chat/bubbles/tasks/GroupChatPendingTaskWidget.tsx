/*
 * Lists the tasks that `pendingTasks` finds in a message, between an opening line and a closing
 * question. One flag, `isList`, decides between two sets of words: those for a list of waiting
 * tasks and those for tasks just agreed on. An empty result gets a single sentence instead.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { GroupAssistantActionType } from '../../model/GroupAssistantActionType'
import type { BodyProps } from '../frame/BodyProps'
import styles from './GroupChatPendingTaskWidget.module.css'
import { pendingTasks } from './PendingTaskModel'

/** The tasks that the group has agreed on, or those that still wait. */
export const GroupChatPendingTaskWidget = observer(function GroupChatPendingTaskWidget({
  message,
}: BodyProps) {
  const tasks = pendingTasks(message)
  // Both are needed: the action alone, without a translation, still gets the words for agreed
  // tasks. The value is used only as a condition.
  const isList =
    message.assistant_action_type === GroupAssistantActionType.viewPendingTasks && message.translation
  // This returns early so that the closing question, which asks what to do with the tasks, is not
  // put when there are none.
  if (tasks.length === 0) {
    return (
      <p className={styles.text}>
        {isList
          ? S.current.noPendingTasksFoundAllTasksHaveBeenCompleted
          : S.current
              .atPresentThereIsNoConsensusOnTheTasksToBeDoneFeelFreeToDiscussFurtherAndAskQuestionsIfYouHaveAny}
      </p>
    )
  }
  // A task's number is left out only when it is undefined, so a task numbered 0 keeps its "0.".
  return (
    <div className={styles.text}>
      <p>{isList ? message.content : S.current.okayIllSummarizeTheConsensusTasks}</p>
      <ul>
        {tasks.map(({ itemIndex, title, content }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they come as one list and never change
          <li key={index}>
            <h3>
              {itemIndex !== undefined && <b>{itemIndex}.</b>}
              {title}
            </h3>
            {content && <p>{content}</p>}
          </li>
        ))}
      </ul>
      <p>
        {isList
          ? S.current.youCanExecuteModifyOrRemoveHowWouldYouLikeToProceed
          : S.current.doYouWantToExecuteTheseTasks}
      </p>
    </div>
  )
})
