import type { HistoryMessage } from '../../../src/model/answer/HistoryMessage'
import type { ProgressEvent } from './ProgressStreams'

interface ContentStep {
  title: string
  data: string
  type: string
}

const taskTypeByAgent: Record<string, string> = {
  planner: 'thinking',
  researcher: 'research',
  reporter: 'report',
}

/** Converts the events of a finished task to its message history, newest first. */
export function eventsToHistory(events: readonly ProgressEvent[]): HistoryMessage[] {
  const history: [type: string, message: unknown][] = []
  const stepsByTitle = new Map<string, ContentStep>()
  let agent = ''
  /** Where to insert the agent's text: before the results of its work. */
  let insertIndex = 0
  let agentText = ''
  const addStep = (step: ContentStep) => {
    const existing = stepsByTitle.get(step.title)
    if (!existing) {
      stepsByTitle.set(step.title, step)
      history.push(['message_fold', step])
    } else if (existing.type === step.type) {
      existing.data += step.data
    } else {
      // New content of another type replaces the old one. Replaced web pages are kept as sources.
      if (existing.type === 'search_web') history.push(['search_urls', parseWebPages(existing.data)])
      Object.assign(existing, step)
    }
  }
  for (const { event, data } of events) {
    const fields = data as Record<string, string> & { delta: { content: string } }
    if (event === 'start_of_agent') {
      agent = fields.agent_name!
      insertIndex = history.length
    }
    if (event === 'message') agentText += fields.delta.content
    if (event === 'message_fold') addStep({ ...(data as ContentStep) })
    if (event === 'search_urls') history.push([event, data])
    if (event === 'rainbow_fonts' && fields.status === 'start')
      history.push(['tag', { message: fields.text }])
    if (event !== 'end_of_agent') continue
    const type = taskTypeByAgent[agent]
    const workflow = { steps: [{ agentName: agent, tasks: [{ type, payload: { text: agentText } }] }] }
    if (type && agentText) history.splice(insertIndex, 0, ['message', { workflow }])
    agentText = ''
  }
  return history
    .map(([type, message], idx) => ({
      id: String(idx + 1),
      idx,
      type,
      sender: 'llm',
      message: JSON.stringify(message),
    }))
    .reverse()
}

const parseWebPages = (text: string) =>
  [...text.matchAll(/Title: (.*)\n(?:.*\n)*?URL: (\S+)/g)].map(([, title, url]) => ({
    title,
    url,
    favicon: faviconUrl(url!),
  }))

/** From the service in backend/settings/fakeFaviconRoutes.ts. */
export const faviconUrl = (url: string) => `/dev/s2/favicons?sz=64&domain=${new URL(url).host}`
