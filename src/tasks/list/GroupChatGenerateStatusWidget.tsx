/*
 * Draws the header line of a task card from the task alone. While the task runs, a spinner and
 * `Duration` accompany the label; once `isFinished` is set, both go and the colors change.
 * `is_expand` only turns the arrow here.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { S } from '../../l10n/S'
import type { ProcessList } from '../../model/task/ProcessList'
import { taskTypeLabel } from '../../model/task/taskTypeLabel'
import { useSecondsSince } from '../../ui/screen/useSecondsSince'
import { Spinner } from '../../ui/widgets/Spinner'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import styles from './GroupChatGenerateStatusWidget.module.css'
import { taskStartTime } from './taskStartTime'

interface Props {
  task: ProcessList
  timezone: string | undefined
}

/** The type of a task and, while it's running, the elapsed time. The back end doesn't say when a task has ended. */
export const GroupChatGenerateStatusWidget = observer(function GroupChatGenerateStatusWidget({
  task,
  timezone,
}: Props) {
  // A task without `isFinished` counts as running.
  const { isFinished = false, is_expand: isExpanded } = task
  return (
    <div className={`${styles.card} ${isFinished ? styles.finished : ''}`}>
      {!isFinished && <Spinner size={20} />}
      <span>
        {taskTypeLabel(task)} {!isFinished && <Duration task={task} timezone={timezone} />}
      </span>
      <SvgIcon
        name="ic_process_down"
        size={24}
        color={isFinished ? '#8e99a4' : '#fff'}
        className={isExpanded ? styles.up : styles.down}
      />
    </div>
  )
})

/**
 * A component of its own, because hooks can't be called conditionally: it unmounts when the task
 * finishes, and its counting hook goes with it.
 */
function Duration({ task, timezone }: Props) {
  // Worked out once per mount, so a task object replaced by a list update doesn't shift the start.
  const [startTime] = useState(() => taskStartTime(task, timezone))
  return S.current.forDurSeconds(useSecondsSince(startTime))
}
