/*
 * Renders one step as a header and, if it has tasks or sources, a collapsible body whose open
 * state lives on the step object rather than in the component, so it survives unmounting.
 */
import { action } from 'mobx'
import { observer } from 'mobx-react-lite'
import type { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'
import { Collapse } from '../../ui/widgets/motion/Collapse'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { RenderTaskView } from './RenderTaskView'
import { SourceTags } from './SourceTags'
import styles from './TaskStepView.module.css'

interface Props {
  step: TaskExpandableItem
  /** True while the assistant is working on this step. */
  isInProgress: boolean
}

/** One step of the assistant's work. Tapping its title collapses the results. */
export const TaskStepView = observer(function TaskStepView({ step, isInProgress }: Props) {
  const { title, tasks, sources, isExpanded } = step
  // Without tasks or sources, the header gets no tap handler, no arrow and no `aria-expanded`, so
  // an empty step doesn't look expandable.
  const hasDetails = tasks.length > 0 || sources.length > 0
  const toggle = action(() => {
    // Negates the value read during the last render. After a change, the next render must create a
    // new handler, or another tap would write the same value again.
    step.isExpanded = !isExpanded
  })
  return (
    <section className={`${styles.step} ${isInProgress ? styles.inProgress : ''}`}>
      <TapHigh
        className={styles.header}
        onTap={hasDetails ? toggle : undefined}
        aria-expanded={hasDetails ? isExpanded : undefined}
      >
        <SvgIcon name="ic_process_success" size={16} className={styles.mark} />
        <h2>{title}</h2>
        {hasDetails && <SvgIcon name="ic_process_top" size={14} className={isExpanded ? '' : styles.down} />}
      </TapHigh>
      {hasDetails && (
        <Collapse isOpen={isExpanded}>
          <div className={styles.details}>
            {tasks.map((task, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: items are only ever appended
              <RenderTaskView key={index} task={task} />
            ))}
            {sources.length > 0 && <SourceTags sources={sources} />}
          </div>
        </Collapse>
      )}
    </section>
  )
})
