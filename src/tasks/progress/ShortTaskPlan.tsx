/*
 * Draws a parsed plan as a card with title, thought and numbered steps, leaving out whatever is
 * missing. The parts of a step are joined by spaces after dropping empty ones: a first step with
 * title "Book" and note "early" reads "1、Book early".
 */
import { jsonBlockLayout } from '../../results/jsonBlockLayout'
import { SearchChatItemWidget } from '../../results/SearchChatItemWidget'
import { parseTaskPlan } from './parseTaskPlan'
import styles from './ShortTaskPlan.module.css'

/** A short plan, which the assistant makes before it starts. */
export function ShortTaskPlan({ text }: { text: string }) {
  const plan = parseTaskPlan(text)
  // Text that can't be parsed as a plan is shown as ordinary text instead of being lost.
  if (!plan) return <SearchChatItemWidget text={text} fontSize={14} layoutType={jsonBlockLayout.toolCall} />
  const { title, thought, steps = [] } = plan
  return (
    <div className={styles.card}>
      {title && <h3>{title}</h3>}
      {thought && <p>{thought}</p>}
      {steps.length > 0 && (
        <ol>
          {steps.map((step, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: steps are only ever appended
            <li key={index}>
              {index + 1}、{[step.title, step.description, step.note].filter(Boolean).join(' ')}
            </li>
          ))}
        </ol>
      )}
    </div>
  )
}
