/*
 * Maps the type of a task result to the component that draws it. Types without a case of their own
 * go to `TextOrPlan`, which first looks for a plan in the text and otherwise renders the text as
 * it is. Both components are observers, so they render again when observable fields that they read
 * change, as while text is streaming.
 */
import { observer } from 'mobx-react-lite'
import type { RenderTask } from '../../model/answer/RenderTask'
import { jsonBlockLayout } from '../../results/jsonBlockLayout'
import { SearchChatItemWidget } from '../../results/SearchChatItemWidget'
import { ImageResults } from './ImageResults'
import { parseTaskPlan } from './parseTaskPlan'
import styles from './RenderTaskView.module.css'
import { ShortTaskPlan } from './ShortTaskPlan'
import { SourceLinks } from './SourceLinks'
import { TaskPlan } from './TaskPlan'
import { WebSearchResults } from './WebSearchResults'

/** Renders one result of a step, depending on its type. */
export const RenderTaskView = observer(function RenderTaskView({ task }: { task: RenderTask }) {
  const { type, content } = task
  switch (type) {
    case 'error':
      return <ErrorCard text={content} />
    case 'search_urls':
      return <SourceLinks json={content} />
    case 'search_web':
      return <WebSearchResults text={content} />
    case 'search_image':
      return <ImageResults markdown={content} />
    case 'plan_schedule':
      return <ShortTaskPlan text={content} />
    case 'slide_design':
      return (
        <div className={`${styles.card} ${styles.design}`}>
          <SearchChatItemWidget text={content} fontSize={13} layoutType={jsonBlockLayout.toolCall} />
        </div>
      )
    default:
      return <TextOrPlan task={task} />
  }
})

/** Renders text, or a plan if the text contains one. */
const TextOrPlan = observer(function TextOrPlan({ task: { content, agentName } }: { task: RenderTask }) {
  // The closing fence may be missing while the text is streaming.
  const [, codeBlock] = (agentName === 'planner' && /```json(.*?)(```|$)/s.exec(content)) || []
  // The unfinished text "```json{" gives the block "{", as the pattern also accepts the end of the
  // text. Without a block, the whole content is tried, so a bare plan is found too, whichever
  // agent wrote it.
  const plan = parseTaskPlan(codeBlock ?? content)
  // A title or steps are enough, even an empty list of steps. A result with neither isn't drawn as
  // a plan.
  const hasPlan = plan?.title !== undefined || plan?.steps !== undefined
  if (hasPlan) return <TaskPlan plan={plan} />
  const isEmpty = /^\s*(```)?\s*$/.test(content)
  // A block that isn't a plan yet stays hidden, so that no raw JSON flashes up while it grows. The
  // same goes for blank text and a lone fence.
  if (codeBlock !== undefined || isEmpty) return null
  return (
    <div className={styles.text}>
      <SearchChatItemWidget text={content} fontSize={14} layoutType={jsonBlockLayout.toolCall} />
    </div>
  )
})

function ErrorCard({ text }: { text: string }) {
  return (
    <div className={`${styles.card} ${styles.failure}`} role="alert">
      <svg viewBox="0 0 24 24" aria-hidden>
        <circle cx="12" cy="12" r="9" />
        <path d="M12 7.5v5.5M12 16.4v.1" />
      </svg>
      <div>
        <h3>Task Interrupted</h3>
        <p>{text}</p>
      </div>
    </div>
  )
}
