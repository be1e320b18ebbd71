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

/** What is kept of a piece of work once it is done, the last message first. */
export function eventsToHistory(events: readonly ProgressEvent[]): HistoryMessage[] {
  const kept: [type: string, message: unknown][] = []
  const folds = new Map<string, ContentStep>()
  let agent = ''
  /** What a helper has said stands before what came of it. */
  let place = 0
  let words = ''
  const fold = (next: ContentStep) => {
    const known = folds.get(next.title)
    if (!known) {
      folds.set(next.title, next)
      kept.push(['message_fold', next])
    } else if (known.type === next.type) {
      known.data += next.data
    } else {
      // A step has one content. The pages that a text rests on are kept as its sources.
      if (known.type === 'search_web') kept.push(['search_urls', parseWebPages(known.data)])
      Object.assign(known, next)
    }
  }
  for (const { event, data } of events) {
    const told = data as Record<string, string> & { delta: { content: string } }
    if (event === 'start_of_agent') {
      agent = told.agent_name!
      place = kept.length
    }
    if (event === 'message') words += told.delta.content
    if (event === 'message_fold') fold({ ...(data as ContentStep) })
    if (event === 'search_urls') kept.push([event, data])
    if (event === 'rainbow_fonts' && told.status === 'start') kept.push(['tag', { message: told.text }])
    if (event !== 'end_of_agent') continue
    const type = taskTypeByAgent[agent]
    const workflow = { steps: [{ agentName: agent, tasks: [{ type, payload: { text: words } }] }] }
    if (type && words) kept.splice(place, 0, ['message', { workflow }])
    words = ''
  }
  return kept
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

/** From the service in backend/settings/faviconRoutes.ts. */
export const faviconUrl = (url: string) => `/dev/s2/favicons?sz=64&domain=${new URL(url).host}`
