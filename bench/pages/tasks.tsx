import '../../src/ui/look/look.css'
import { createRoot } from 'react-dom/client'
import { fakeBackend } from '../../src/core/testing/fakeBackend'
import { S } from '../../src/l10n/S'
import { TaskSourcePage } from '../../src/tasks/list/TaskSourcePage'

const task = { task_id: 't', conversation_id: 'c', is_expand: true, remark: '{"mode":6}' }
const words =
  'we could take the **slow train** along the coast, and have lunch where it stops for longer.'.split(' ')
let number = 0
const encodeEvent = (event: string, data: object) =>
  new TextEncoder().encode(`id: ${++number}\nevent: ${event}\ndata: ${JSON.stringify(data)}\n\n`)

/** What a research tells: steps with their sources and pictures, and a report that is written word by word. */
function eventAt(at: number): Uint8Array {
  if (at % 50 === 1) {
    const data = `Title: Page ${at}\nContent: About it\nURL: https://example.com/${at}\n`.repeat(5)
    return encodeEvent('message_fold', { title: `Question ${at}`, data, type: 'search_web' })
  }
  if (at % 50 === 2) return encodeEvent('start_of_agent', { agent_name: 'reporter' })
  const content = at % 60 === 0 ? `\n\n## Part ${at}\n\n` : `${words[at % words.length]} `.repeat(3)
  return encodeEvent('message', { delta: { content } })
}

/** Streams so many events in so many milliseconds. */
async function tell(count: number, time: number): Promise<void> {
  let stream!: ReadableStreamDefaultController<Uint8Array>
  const body = new ReadableStream<Uint8Array>({
    start(controller) {
      stream = controller
    },
  })
  const backEnd = window.fetch
  window.fetch = async (address, init) =>
    String(address).includes('/stream/') ? new Response(body) : backEnd(address, init)
  fakeBackend()
  await S.load('en')
  createRoot(document.getElementById('root')!).render(
    <TaskSourcePage groupId="g" taskList={{ process_list: [{ ...task, taskMode: 'process_list' }] }} />,
  )
  const start = performance.now()
  for (let at = 0; at < count; at++) {
    const wait = start + (at * time) / count - performance.now()
    if (wait > 0) await new Promise((resolve) => setTimeout(resolve, wait))
    stream.enqueue(eventAt(at))
  }
}

Object.assign(window, { tell })
