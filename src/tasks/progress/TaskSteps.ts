import { action, makeObservable, observable, observableShallow } from 'mobx'
import type { SseEvent } from '../../core/api/stream/SseTransformer'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { coercedText, isObject } from '../../core/json/Codec'
import { RenderTask, toStreamMessageType } from '../../model/answer/RenderTask'
import { TaskExpandableItem } from '../../model/answer/TaskExpandableItem'

type Data = Record<string, unknown>

/** The helpers of the assistant that open a step of their own. */
const agentTitles: Record<string, string> = {
  planner: 'Planning',
  researcher: 'Researching',
  reporter: 'Reporting',
}

/** Who passes the question on to whom. Under any other name the assistant talks to itself. */
const shownHandoffs = [
  'deep_research',
  'research',
  'ai_slides',
  'ai_design',
  'ai_video',
  'ai_search',
  'ai_doc',
]

/** What the assistant has done for a task so far, step by step, as its answer stream tells it. */
export class TaskSteps {
  items: TaskExpandableItem[] = []
  /** What it is doing right now; empty when it doesn't say. */
  rainbowText = ''
  private agentName = ''
  private handoffMessage = ''

  /** What is not listed here, and is not for others either, changes nothing. */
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
      const isSearchKnown =
        text.startsWith('Searching') && this.items.some(({ title }) => title.startsWith('Searching'))
      if (data.status === 'start' && !isSearchKnown) this.ensureStep(text)
    },
    tool_tag: ({ message, type }) => {
      if (type !== 'fold_end') this.ensureStep(textOf(message))
    },
    search_urls: (_, text) => {
      this.items.at(-1)?.tasks.push(new RenderTask(text, 'search_urls'))
    },
    message: ({ delta, content }) => {
      const text = textOf((isObject(delta) ? delta.content : undefined) ?? content)
      const step = this.findStep(agentTitles[this.agentName] ?? this.agentName) ?? this.items.at(-1)
      if (step && this.isVisibleToUser) appendContent(step, new RenderTask(text, 'message', this.agentName))
    },
    message_fold: ({ title, data, type }) => {
      if (!textOf(title) || !this.isVisibleToUser) return
      const step = this.findStep(textOf(title)) ?? this.addStep(new TaskExpandableItem(textOf(title)))
      const last = step.tasks.at(-1)?.type
      const kind = type || last === 'search_urls' ? toStreamMessageType(textOf(type)) : last
      const agentName = type === 'plan_schedule' ? 'planner' : this.agentName
      appendContent(step, new RenderTask(textOf(data), kind, agentName))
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
    const react = this.eventHandlers[event]
    if (!react) return
    try {
      const json: unknown = JSON.parse(data || '{}')
      react(isObject(json) ? json : {}, data)
    } catch (error) {
      inAppLogUtil.logError(`The step "${event}" can't be read: ${error}`)
    }
  }

  /** The same work, as the back end has kept it: whole, but without the error that was told last. */
  replaceSteps(kept: readonly TaskExpandableItem[]): void {
    const last = this.items.at(-1)
    const titles = this.items.map(({ title }) => title)
    this.items = [...kept]
    if (last?.tasks[0]?.type !== 'error') return
    // Whatever is new has followed it.
    const before = kept.findLastIndex(({ title }) => titles.includes(title))
    this.items.splice(before < 0 ? kept.length : before + 1, 0, last)
  }

  /** It is doing nothing any more. */
  clearActivityText(): void {
    this.rainbowText = ''
  }

  private get isVisibleToUser(): boolean {
    return (
      ['triage', 'coordinator'].includes(this.agentName) ||
      !this.handoffMessage ||
      shownHandoffs.some((name) => this.handoffMessage.includes(`handoff_to_${name}`))
    )
  }

  private findStep(title: string | undefined): TaskExpandableItem | undefined {
    return title ? this.items.find((item) => item.title === title) : undefined
  }

  /** Each title stands once. */
  private ensureStep(title: string | undefined): void {
    if (title && !this.findStep(title)) this.addStep(new TaskExpandableItem(title))
  }

  private addStep(item: TaskExpandableItem): TaskExpandableItem {
    this.items.push(item)
    return item
  }
}

const textOf = (value: unknown): string => coercedText.read(value) ?? ''

/** More of the same kind continues the last piece; a text after a list of sources begins a new one. */
function appendContent({ tasks }: TaskExpandableItem, task: RenderTask): void {
  if (!task.content) return
  const last = tasks.at(-1)
  if (last?.type === task.type) last.content += task.content
  else tasks.push(task)
}
