/*
 * Streams a made-up research task to the task page through a replaced `fetch`, at a steady pace.
 * `streamEvents` prepares the response body and the fakes, renders the page and then pushes events
 * from `createEvent` into that body. A body can be read once, so a new run needs a freshly loaded
 * page.
 */
import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { fakeBackend } from '../../src/core/testing/fakeBackend'
import { S } from '../../src/l10n/S'
import { TaskSourcePage } from '../../src/tasks/list/TaskSourcePage'

const task = { task_id: 't', conversation_id: 'c', is_expand: true, remark: '{"mode":6}' }
const words =
  'we could take the **slow train** along the coast, and have lunch where it stops for longer.'.split(' ')
let lastEventId = 0
/**
 * Server-sent events end with an empty line. `JSON.stringify` escapes line breaks inside the data,
 * so they can't end an event early.
 */
const encodeEvent = (event: string, data: object) =>
  new TextEncoder().encode(`id: ${++lastEventId}\nevent: ${event}\ndata: ${JSON.stringify(data)}\n\n`)

/** Events of a research task: search results as steps, and a report that is written word by word. */
function createEvent(index: number): Uint8Array {
  // Searches come at 1, 51, 101 and so on, each directly followed by a reporter start. Headings
  // come at multiples of 60, which never collide with these two cases.
  if (index % 50 === 1) {
    const data = `Title: Page ${index}\nContent: About it\nURL: https://example.com/${index}\n`.repeat(5)
    return encodeEvent('message_fold', { title: `Question ${index}`, data, type: 'search_web' })
  }
  if (index % 50 === 2) return encodeEvent('start_of_agent', { agent_name: 'reporter' })
  const content = index % 60 === 0 ? `\n\n## Part ${index}\n\n` : `${words[index % words.length]} `.repeat(3)
  return encodeEvent('message', { delta: { content } })
}

/** Opens the page and streams `count` events to it, evenly spread over the duration. */
async function streamEvents(count: number, durationMs: number): Promise<void> {
  let streamController!: ReadableStreamDefaultController<Uint8Array>
  const body = new ReadableStream<Uint8Array>({
    // `start` runs while the stream is being constructed, so the controller is set before the code
    // below uses it.
    start(controller) {
      streamController = controller
    },
  })
  const originalFetch = window.fetch
  window.fetch = async (url, init) =>
    String(url).includes('/stream/') ? new Response(body) : originalFetch(url, init)
  fakeBackend()
  await S.load('en')
  createRoot(document.getElementById('root')!).render(
    <TaskSourcePage groupId="g" taskList={{ process_list: [{ ...task, taskMode: 'process_list' }] }} />,
  )
  const start = performance.now()
  for (let index = 0; index < count; index++) {
    // Measured from the common start, so delays don't add up: with 600 events in 30,000 ms, event
    // 10 is due at 500 ms. An event that is already late is sent without waiting.
    const delay = start + (index * durationMs) / count - performance.now()
    if (delay > 0) await new Promise((resolve) => setTimeout(resolve, delay))
    streamController.enqueue(createEvent(index))
  }
}

Object.assign(window, { streamEvents })
