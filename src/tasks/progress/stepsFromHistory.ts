/*
 * Rebuilds the steps of a finished task from its stored messages. `stepsFromHistory` goes through
 * them from oldest to newest: a workflow message can yield several steps through `parseWorkflow`,
 * while `parseStep` yields one at most. Search results don't become steps. They are attached to
 * the latest step so far, so the result depends on the order of the messages.
 */
import { parseJsonObject, text } from '../../core/json/Codec'
import { HistoryDeepResearchModel } from '../../model/answer/HistoryDeepResearchModel'
import type { HistoryMessage } from '../../model/answer/HistoryMessage'
import { RenderTask, toStreamMessageType } from '../../model/answer/RenderTask'
import { parseSources } from '../../model/answer/SourceTag'
import { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'

/** The steps of a stored workflow that are visible to users, with their titles and agents. */
const workflowSteps: Record<string, [title: string, agentName: string]> = {
  thinking: ['Generating plan schedule', 'planner'],
  research: ['Conducting research', 'researcher'],
  report: ['Writing research report', 'reporter'],
}

/** Creates the steps of a finished task from its history, and leaves out invalid ones. */
export function stepsFromHistory(newestFirst: readonly HistoryMessage[]): TaskExpandableItem[] {
  const steps: TaskExpandableItem[] = []
  // `toReversed` returns a copy, so the caller's list keeps its order.
  for (const { type, sender, message } of newestFirst.toReversed()) {
    if (type === 'search_urls') {
      const last = steps.at(-1)
      const sources = parseSources(message)
      // Results that come before the first step are dropped, and a second search after the same
      // step replaces the sources of the first.
      if (last && sources) last.sources = sources
    } else if (type === 'message') {
      // Messages from other senders add no step.
      if (sender === 'llm') steps.push(...parseWorkflow(message))
    } else {
      const step = parseStep(type, parseJsonObject(message))
      if (step) steps.push(step)
    }
  }
  return steps
}

function parseStep(type: string, json: Record<string, unknown> | undefined): TaskExpandableItem | undefined {
  if (!json) return undefined
  if (type === 'tag') {
    const title = text.read(json.message)
    // Compares with `undefined`, so that an empty title isn't treated as a missing one.
    return title === undefined ? undefined : new TaskExpandableItem(title)
  }
  if (type !== 'message_fold') return undefined
  const agentName = json.type === 'plan_schedule' ? 'planner' : ''
  const content = text.read(json.data)
  // Without content there is no task, and the step consists of its title alone.
  const task = content && new RenderTask(content, toStreamMessageType(text.read(json.type)), agentName)
  return new TaskExpandableItem(text.read(json.title) ?? '', task ? [task] : [])
}

function parseWorkflow(message: string): TaskExpandableItem[] {
  // Unreadable JSON ends up as an empty object here, and so as an empty list of steps.
  const { workflow } = HistoryDeepResearchModel.read(parseJsonObject(message)) ?? {}
  const tasks = (workflow?.steps ?? []).flatMap(({ tasks = [] }) => tasks)
  return tasks.flatMap(({ type = '', payload }) => {
    // A type that isn't in `workflowSteps` leaves `title` undefined, which drops the task below.
    // `research` gives "Conducting research" and the agent `researcher`.
    const [title, agentName] = workflowSteps[type] ?? []
    return title && payload?.text
      ? [new TaskExpandableItem(title, [new RenderTask(payload.text, 'message', agentName)], false)]
      : []
  })
}
