/*
 * Joins the tappable header of a task with the collapsible steps below it. The card keeps no
 * state: a tap calls `onTap`, the owner of the list changes `is_expand`, and the new task comes
 * back as a prop.
 */
import { observer } from 'mobx-react-lite'
import type { ProcessList } from '../../model/task/ProcessList'
import { Collapse } from '../../ui/widgets/motion/Collapse'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { TaskProcessExpandContent } from '../progress/TaskProcessExpandContent'
import { GroupChatGenerateStatusWidget } from './GroupChatGenerateStatusWidget'
import styles from './TaskSourcePage.module.css'

interface Props {
  task: ProcessList
  timezone: string | undefined
  onTap: () => void
}

/** A task. Tapping it shows the steps of the assistant's work. */
export const TaskCard = observer(function TaskCard({ task, timezone, onTap }: Props) {
  // Drives both `aria-expanded` and `Collapse`, so what is announced and what is shown agree. A
  // missing value means collapsed.
  const isExpanded = task.is_expand ?? false
  return (
    <li className={styles.card}>
      <TapHigh onTap={onTap} aria-expanded={isExpanded}>
        <GroupChatGenerateStatusWidget task={task} timezone={timezone} />
      </TapHigh>
      <Collapse isOpen={isExpanded}>
        <TaskProcessExpandContent task={task} isFinished={task.isFinished ?? false} />
      </Collapse>
    </li>
  )
})
