import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { fakeBackend, Refusing } from '../../core/testing/fakeBackend'
import { getDialogue } from '../../model/task/taskCalls'
import { TaskProcessExpandController } from './TaskProcessExpandController'

/** What a request for a stream was, and the way to answer it. */
interface Opened {
  path: string
  body: unknown
  send(...events: [number: number, event: string, data: object][]): Promise<void>
  break(): Promise<void>
  end(): Promise<void>
}

let opened: Opened[] = []
let status = 200
const task = { task_id: 't', conversation_id: 'c/1', taskMode: 'process_list', remark: '{"mode":3}' } as const

/** Events are handed over in small heaps. */
const settle = () => vi.advanceTimersByTimeAsync(50)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  vi.stubGlobal('document', new EventTarget())
  opened = []
  status = 200
  fakeBackend([getDialogue, () => new Refusing(500)])
  vi.stubGlobal('fetch', async (url: string, { body, signal }: RequestInit) => {
    let stream: ReadableStreamDefaultController<Uint8Array>
    const answer = new ReadableStream<Uint8Array>({
      start(controller) {
        stream = controller
      },
    })
    signal!.addEventListener('abort', () => stream.error(signal!.reason))
    opened.push({
      path: new URL(url).pathname,
      body: JSON.parse(String(body)),
      async send(...events) {
        const text = events.map(
          ([number, event, data]) => `id: ${number}\nevent: ${event}\ndata: ${JSON.stringify(data)}\n\n`,
        )
        stream.enqueue(new TextEncoder().encode(text.join('')))
        await settle()
      },
      async break() {
        stream.error(new TypeError('network error'))
        await settle()
      },
      async end() {
        stream.close()
        await settle()
      },
    })
    return new Response(status === 200 ? answer : null, { status })
  })
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const begin = async (isFinished = false) => {
  const controller = new TaskProcessExpandController()
  controller.initTask(task, isFinished)
  await settle()
  return controller
}
const shown = ({ steps }: TaskProcessExpandController) =>
  steps.items.map(({ title, tasks }) => [title, ...tasks.map(({ content }) => content)].join(': '))

const beginning: [number, string, object][] = [
  [1, 'start_of_agent', { agent_name: 'researcher' }],
  [2, 'message', { delta: { content: 'Night ' } }],
]
const rest: [number, string, object][] = [
  [3, 'message', { delta: { content: 'trains' } }],
  [4, 'final_session_state', {}],
]

test('a stream that broke is asked for again, and what comes twice is shown once', async () => {
  const controller = await begin()
  await opened[0]!.send(...beginning)
  await opened[0]!.break()
  expect([controller.phase, shown(controller)]).toEqual(['waiting', ['Researching: Night ']])

  await vi.advanceTimersByTimeAsync(1000)
  await opened[1]!.send(...beginning, ...rest)
  expect([controller.phase, shown(controller)]).toEqual(['loading', ['Researching: Night trains']])
  await opened[1]!.end()
  expect(controller.phase).toBe('loaded')
  expect(opened.map(({ path }) => path)).toEqual(Array(2).fill('/api/resume/chat/stream/c%2F1'))
})

test('a stream that has died without a word is asked for again', async () => {
  const controller = await begin()
  await opened[0]!.send(...beginning)
  await vi.advanceTimersByTimeAsync(30_000)
  expect([opened.length, controller.phase]).toEqual([2, 'loading'])
  await opened[1]!.send(...beginning, ...rest)
  await opened[1]!.end()
  expect([controller.phase, shown(controller)]).toEqual(['loaded', ['Researching: Night trains']])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(opened).toHaveLength(2)
})

test('without a network it waits longer and longer, and goes on at once when there is one', async () => {
  const controller = await begin()
  for (const wait of [1, 2, 3, 15, 15]) {
    const before = opened.length
    await opened.at(-1)!.break()
    await vi.advanceTimersByTimeAsync(wait * 1000 - 100)
    expect(opened).toHaveLength(before)
    await vi.advanceTimersByTimeAsync(100)
    expect(opened).toHaveLength(before + 1)
  }
  await opened.at(-1)!.break()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await settle()
  expect(opened).toHaveLength(7)
  await opened[6]!.send(...beginning, ...rest)
  await opened[6]!.end()
  expect(shown(controller)).toEqual(['Researching: Night trains'])
})

test('a back end that refuses is asked four times, until the user asks again', async () => {
  status = 404
  const controller = await begin()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([opened.length, controller.phase]).toEqual([4, 'failed'])
  status = 200
  controller.initTask(task, false)
  await settle()
  await opened[4]!.send(...beginning)
  expect(controller.phase).toBe('loading')
  controller.stop()
})

test('the go-ahead is given by itself, once, and its answer takes over', async () => {
  const controller = await begin()
  await opened[0]!.send(...beginning, [3, 'go_button', {}])
  await vi.advanceTimersByTimeAsync(300)
  expect(opened[1]).toMatchObject({
    path: '/api/chat/stream',
    body: { conversation_id: 'c/1', mode: 3, messages: [{ content: 'execute now' }] },
  })
  await opened[1]!.send([4, 'message', { content: 'trains' }])
  await opened[1]!.break()
  await vi.advanceTimersByTimeAsync(1000)
  await opened[2]!.send(...beginning, [3, 'go_button', {}], [4, 'message', { content: 'trains' }])
  await opened[2]!.end()
  expect([opened.length, controller.phase]).toEqual([3, 'loaded'])
  expect(shown(controller)).toEqual(['Researching: Night trains'])
})

test('a finished task is read from its dialogue, also when its stream broke before the end', async () => {
  const message = (type: string, json: object) => ({
    id: type,
    idx: 1,
    sender: 'llm',
    type,
    message: JSON.stringify(json),
  })
  const controller = await begin()
  await opened[0]!.send(...beginning)
  fakeBackend([
    getDialogue,
    () => ({
      messages: [message('search_urls', [{ name: 'Maps' }]), message('tag', { message: 'Look' }), 5],
    }),
  ])
  controller.initTask(task, true)
  await opened[0]!.break()
  await vi.advanceTimersByTimeAsync(1000)
  expect([controller.phase, shown(controller)]).toEqual(['loaded', ['Look']])
  expect(controller.steps.items[0]!.sources).toEqual([{ name: 'Maps', url: '', favicon: '' }])
})

test('a go-ahead that didn’t get through is given again, however long the network is gone', async () => {
  const controller = await begin()
  await opened[0]!.send(...beginning, [3, 'go_button', {}])
  await vi.advanceTimersByTimeAsync(300)
  for (let tries = 0; tries < 5; tries++) {
    await opened.at(-1)!.break()
    await vi.advanceTimersByTimeAsync(15_300)
  }
  expect(opened.map(({ path }) => path).slice(1)).toEqual(Array(6).fill('/api/chat/stream'))
  await opened.at(-1)!.send(...rest)
  await opened.at(-1)!.end()
  expect(controller.phase).toBe('loaded')
})

test('offers credits a second after they were missing', async () => {
  const events: unknown[] = []
  const end = eventBus.on(InsufficientCreditsEvent, (event) => events.push(event))
  await begin()
  await opened[0]!.send([1, 'upgrade_membership', { estimated_credits: 35 }])
  expect(events).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(events).toEqual([new InsufficientCreditsEvent('work', '35')])
  end()
})

test('leaves connections for the rest of the app: what nobody watches rests until it is opened again', async () => {
  const open = (id: number) => {
    const controller = TaskProcessExpandController.of({ task_id: String(id) })
    controller.initTask({ ...task, task_id: String(id) }, false)
    return controller
  }
  const controllers = [0, 1, 2, 3].map(open)
  controllers[0]!.isWatched = true
  await settle()
  const fifth = open(4)
  await settle()
  const phases = () => [...controllers, fifth].map(({ phase }) => phase)
  expect(phases()).toEqual(['loading', 'idle', 'loading', 'loading', 'loading'])
  open(1)
  expect(phases()).toEqual(['loading', 'loading', 'idle', 'loading', 'loading'])

  // Those that are all in sight take turns.
  for (const controller of [...controllers, fifth]) controller.isWatched = true
  const before = opened.length
  open(2)
  expect(phases()).toEqual(Array(5).fill('loading'))
  await vi.advanceTimersByTimeAsync(25_000)
  expect(opened).toHaveLength(before + 6)
  expect(phases()).toEqual(Array(5).fill('loading'))
  for (const controller of [...controllers, fifth]) controller.stop()
})
