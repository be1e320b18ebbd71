import type { PlanningModel } from '../../model/answer/PlanningModel'
import styles from './TaskPlan.module.css'

/** The detailed plan for a task. */
export function TaskPlan({ plan: { title, steps = [] } }: { plan: PlanningModel }) {
  return (
    <div className={styles.plan}>
      <h3>Step1：Planning</h3>
      {title && <h4>{title}</h4>}
      <ul>
        {steps.map((step, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: steps are only ever appended
          <li key={index}>
            <b>{step.title}</b>
            {step.description && <p>{step.description}</p>}
          </li>
        ))}
      </ul>
    </div>
  )
}
