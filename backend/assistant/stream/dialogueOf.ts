import type { HistoryMessage } from '../../../src/model/answer/HistoryMessage'
import type { WorkEvent } from './Works'

interface Fold {
  title: string
  data: string
  type: string
}

const workflowTasks: Record<string, string> = {
  planner: 'thinking',
  researcher: 'research',
  reporter: 'report',
}

/** What is kept of a piece of work once it is done, the last message first. */
export function dialogueOf(events: readonly WorkEvent[]): HistoryMessage[] {
  const kept: [type: string, message: unknown][] = []
  const folds = new Map<string, Fold>()
  let agent = ''
  /** What a helper has said stands before what came of it. */
  let place = 0
  let words = ''
  const fold = (next: Fold) => {
    const known = folds.get(next.title)
    if (!known) {
      folds.set(next.title, next)
      kept.push(['message_fold', next])
    } else if (known.type === next.type) {
      known.data += next.data
    } else {
      // A step has one content. The pages that a text rests on are kept as its sources.
      if (known.type === 'search_web') kept.push(['search_urls', pagesIn(known.data)])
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
    if (event === 'message_fold') fold({ ...(data as Fold) })
    if (event === 'search_urls') kept.push([event, data])
    if (event === 'rainbow_fonts' && told.status === 'start') kept.push(['tag', { message: told.text }])
    if (event !== 'end_of_agent') continue
    const type = workflowTasks[agent]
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

const pagesIn = (text: string) =>
  [...text.matchAll(/Title: (.*)\n(?:.*\n)*?URL: (\S+)/g)].map(([, title, url]) => ({
    title,
    url,
    favicon: faviconOf(url!),
  }))

/** From the service in backend/settings/favicons.ts. */
export const faviconOf = (url: string) => `/dev/s2/favicons?sz=64&domain=${new URL(url).host}`
