import { action, makeObservable, observable, observableShallow } from 'mobx'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { coercedText, isObject } from '../../core/json/Codec'
import { RenderTask, toStreamMessageType } from '../../model/answer/RenderTask'
import { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'

type Data = Record<string, unknown>

/** Titles of the agents that get their own step. */
const agentTitles: Record<string, string> = {
  planner: 'Planning',
  researcher: 'Researching',
  reporter: 'Reporting',
}

/** Agents whose text is visible after a task was handed off to them. Text after any other handoff is internal. */
const visibleHandoffs = [
  'deep_research',
  'research',
  'ai_slides',
  'ai_design',
  'ai_video',
  'ai_search',
  'ai_doc',
]

/** The steps of the assistant's work on a task, built from the events of its streams. */
export class TaskSteps {
  items: TaskExpandableItem[] = []
  /** The current activity. Empty if unknown. */
  rainbowText = ''
  private agentName = ''
  private handoffMessage = ''

  /** By event name. All other events are ignored. */
  private readonly eventHandlers: Record<string, (data: Data, text: string) => void> = {
    start_of_agent: (data) => {
      this.agentName = textOf(data.agent_name)
      this.ensureStep(agentTitles[this.agentName])
    },
    end_of_agent: () => {
      this.agentName = ''
    },
    handoff: ({ message }) => {
      this.handoffMessage = textOf(message) || this.handoffMessage
    },
    rainbow_fonts: (data) => {
      const text = textOf(data.text)
      this.rainbowText = text || this.rainbowText
      const hasSearchStep =
        text.startsWith('Searching') && this.items.some(({ title }) => title.startsWith('Searching'))
      if (data.status === 'start' && !hasSearchStep) this.ensureStep(text)
    },
    tool_tag: ({ message, type }) => {
      if (type !== 'fold_end') this.ensureStep(textOf(message))
    },
    search_urls: (_, text) => {
      this.items.at(-1)?.tasks.push(new RenderTask(text, 'search_urls'))
    },
    message: ({ delta, content }) => {
      const deltaContent = isObject(delta) ? delta.content : undefined
      const text = textOf(deltaContent ?? content)
      const step = this.findStep(agentTitles[this.agentName] ?? this.agentName) ?? this.items.at(-1)
      if (step && this.isVisibleToUser) appendContent(step, new RenderTask(text, 'message', this.agentName))
    },
    message_fold: ({ title, data, type }) => {
      if (!textOf(title) || !this.isVisibleToUser) return
      const step = this.findStep(textOf(title)) ?? this.addStep(new TaskExpandableItem(textOf(title)))
      const lastType = step.tasks.at(-1)?.type
      const continuesLastItem = !type && lastType !== 'search_urls'
      const newType = continuesLastItem ? lastType : toStreamMessageType(textOf(type))
      const agentName = type === 'plan_schedule' ? 'planner' : this.agentName
      appendContent(step, new RenderTask(textOf(data), newType, agentName))
    },
    error: ({ message }) => {
      this.addStep(new TaskExpandableItem('⚠️ Error', [new RenderTask(textOf(message) || 'Error', 'error')]))
    },
    final_session_state: () => this.clearActivityText(),
  }

  constructor() {
    makeObservable(this, {
      items: observableShallow,
      rainbowText: observable,
      handleEvent: action,
      replaceSteps: action,
      clearActivityText: action,
    })
  }

  handleEvent({ event, data }: SseEvent): void {
    const handler = this.eventHandlers[event]
    if (!handler) return
    try {
      const json: unknown = JSON.parse(data || '{}')
      handler(isObject(json) ? json : {}, data)
    } catch (error) {
      inAppLogUtil.logError(`Failed to handle the event "${event}": ${error}`)
    }
  }

  /** Replaces the steps with those from the history, which has no errors. If the last step is an error, keeps that. */
  replaceSteps(history: readonly TaskExpandableItem[]): void {
    const last = this.items.at(-1)
    const titles = this.items.map(({ title }) => title)
    this.items = [...history]
    if (last?.tasks[0]?.type !== 'error') return
    // Steps that are only in the history came after the error.
    const lastKnownIndex = history.findLastIndex(({ title }) => titles.includes(title))
    this.items.splice(lastKnownIndex < 0 ? history.length : lastKnownIndex + 1, 0, last)
  }

  clearActivityText(): void {
    this.rainbowText = ''
  }

  /** True if the current agent writes for the user, and not for another agent. */
  private get isVisibleToUser(): boolean {
    return (
      ['triage', 'coordinator'].includes(this.agentName) ||
      !this.handoffMessage ||
      visibleHandoffs.some((name) => this.handoffMessage.includes(`handoff_to_${name}`))
    )
  }

  private findStep(title: string | undefined): TaskExpandableItem | undefined {
    return title ? this.items.find((item) => item.title === title) : undefined
  }

  /** Adds a step, unless there is one with the same title. */
  private ensureStep(title: string | undefined): void {
    if (title && !this.findStep(title)) this.addStep(new TaskExpandableItem(title))
  }

  private addStep(item: TaskExpandableItem): TaskExpandableItem {
    this.items.push(item)
    return item
  }
}

const textOf = (value: unknown): string => coercedText.read(value) ?? ''

/** Appends text to the last item if it has the same type. Otherwise, adds a new item. */
function appendContent({ tasks }: TaskExpandableItem, task: RenderTask): void {
  if (!task.content) return
  const last = tasks.at(-1)
  if (last?.type === task.type) last.content += task.content
  else tasks.push(task)
}
