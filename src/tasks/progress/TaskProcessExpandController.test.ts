import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getTaskHistory } from '../../model/task/taskCalls'
import { TaskProcessExpandController } from './TaskProcessExpandController'

type TestEvent = [event: string, data: object, id?: number]

/** What a request for a stream was, and the way to answer it. */
interface FakeStream {
  path: string
  body: unknown
  isOpen: boolean
  send(...events: TestEvent[]): Promise<void>
  break(): Promise<void>
  end(): Promise<void>
}

let openedStreams: FakeStream[] = []
let startedControllers: TaskProcessExpandController[] = []
let status = 200
const task = { task_id: 't', conversation_id: 'c/1', taskMode: 'process_list', remark: '{"mode":3}' } as const

/** Events are handed over in small heaps. */
const flushEvents = () => vi.advanceTimersByTimeAsync(50)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }))
  openedStreams = []
  startedControllers = []
  status = 200
  fakeBackend([getTaskHistory, () => new ErrorResponse(500)])
  vi.stubGlobal('fetch', async (url: string, { body, signal }: RequestInit) => {
    let stream: ReadableStreamDefaultController<Uint8Array>
    const answer = new ReadableStream<Uint8Array>({
      start(controller) {
        stream = controller
      },
    })
    const close = (step: () => void) => {
      if (connection.isOpen) step()
      connection.isOpen = false
    }
    const connection: FakeStream = {
      path: new URL(url).pathname,
      body: JSON.parse(String(body)),
      isOpen: true,
      async send(...events) {
        const text = events.map(
          ([event, data, id]) =>
            `${id ? `id: ${id}\n` : ''}event: ${event}\ndata: ${JSON.stringify(data)}\n\n`,
        )
        stream.enqueue(new TextEncoder().encode(text.join('')))
        await flushEvents()
      },
      async break() {
        close(() => stream.error(new TypeError('network error')))
        await flushEvents()
      },
      async end() {
        close(() => stream.close())
        await flushEvents()
      },
    }
    signal!.addEventListener('abort', () => close(() => stream.error(signal!.reason)))
    openedStreams.push(connection)
    return new Response(status === 200 ? answer : null, { status })
  })
})
afterEach(() => {
  for (const controller of startedControllers) controller.stop()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

const startController = (controller = new TaskProcessExpandController(), isFinished = false) => {
  startedControllers.push(controller)
  controller.initTask(task, isFinished)
  return controller
}
const startAndFlush = async () => {
  const controller = startController()
  await flushEvents()
  return controller
}
const stepTexts = ({ steps }: TaskProcessExpandController) =>
  steps.items.map(({ title, tasks }) => [title, ...tasks.map(({ content }) => content)].join(': '))

const firstEvents: TestEvent[] = [
  ['start_of_agent', { agent_name: 'researcher' }],
  ['message', { delta: { content: 'Night ' } }],
]
const remainingEvents: TestEvent[] = [
  ['message', { delta: { content: 'trains' } }],
  ['final_session_state', {}],
]
const goButtonEvent: TestEvent = ['go_button', {}]

/** By the event's place in the whole work, in its own stream, or not at all. */
const eventIdSchemes: [string, (told: TestEvent[], all: TestEvent[]) => TestEvent[]][] = [
  ['across all streams', (told, all) => told.map((one) => [one[0], one[1], all.indexOf(one) + 1])],
  ['in each stream', (told) => told.map(([event, data], index) => [event, data, index + 1])],
  ['nowhere', (told) => told],
]

test.each(
  eventIdSchemes.flatMap(([where, number]) => [
    { where, number, how: 'starts over', isRepeated: true },
    { where, number, how: 'goes on', isRepeated: false },
  ]),
)(
  'shows everything once, with events numbered $where and a back end that $how',
  async ({ number, isRepeated }) => {
    const step = (message: string): TestEvent => ['tool_tag', { message }]
    const resumed = [...firstEvents, goButtonEvent, step('Look'), step('Compare'), step('Report')]
    const answered = [step('Maps'), ['message', { content: 'Lisbon' }] as TestEvent, step('Prices')]
    const all = [...resumed, ...answered]
    const send = (connection: number, told: TestEvent[], known = 0) =>
      openedStreams[connection]!.send(...number(isRepeated ? told : told.slice(known), all))

    const controller = await startAndFlush()
    await send(0, resumed.slice(0, 3))
    await vi.advanceTimersByTimeAsync(300)
    expect(openedStreams[1]).toMatchObject({
      path: '/api/chat/stream',
      body: { conversation_id: 'c/1', mode: 3, messages: [{ content: 'execute now' }] },
    })
    await send(1, answered.slice(0, 2))
    await openedStreams[0]!.send(...number(resumed, all).slice(3, 4))
    await openedStreams[0]!.break()
    await openedStreams[1]!.break()
    expect(controller.phase).toBe('waiting')

    await vi.advanceTimersByTimeAsync(1000)
    await send(2, resumed.slice(0, 5), 4)
    await send(3, answered, 2)
    await openedStreams[3]!.end()
    expect(controller.phase).toBe('loading')
    await openedStreams[2]!.send(...number(resumed, all).slice(5))
    await openedStreams[2]!.end()
    expect(controller.phase).toBe('loaded')
    expect(openedStreams.map(({ path }) => path.slice(0, 11))).toEqual(
      ['resume', 'chat/s', 'resume', 'chat/s'].map((name) => `/api/${name}`),
    )
    expect(stepTexts(controller)).toEqual([
      'Researching: Night Lisbon',
      'Maps',
      'Look',
      'Compare',
      'Prices',
      'Report',
    ])
  },
)

test('a stream may be silent for ten minutes; one that died is found when the app comes to the front', async () => {
  const controller = await startAndFlush()
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  await openedStreams[0]!.send(firstEvents[0]!)
  await vi.advanceTimersByTimeAsync(590_000)
  comeBack()
  // What was sent to the sleeping phone.
  await openedStreams[0]!.send(firstEvents[1]!)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(openedStreams).toHaveLength(1)
  comeBack()
  await vi.advanceTimersByTimeAsync(1000)
  await openedStreams[1]!.send(...firstEvents, ...remainingEvents)
  await openedStreams[1]!.end()
  expect([controller.phase, stepTexts(controller)]).toEqual(['loaded', ['Researching: Night trains']])
  await vi.advanceTimersByTimeAsync(700_000)
  expect(openedStreams).toHaveLength(2)
})

test('without a network it waits longer and longer, and goes on at once when there is one', async () => {
  const controller = await startAndFlush()
  for (const wait of [1, 2, 3, 15, 15]) {
    const before = openedStreams.length
    await openedStreams.at(-1)!.break()
    await vi.advanceTimersByTimeAsync(wait * 1000 - 100)
    expect(openedStreams).toHaveLength(before)
    await vi.advanceTimersByTimeAsync(100)
    expect(openedStreams).toHaveLength(before + 1)
  }
  await openedStreams.at(-1)!.break()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await flushEvents()
  expect(openedStreams).toHaveLength(7)
  await openedStreams[6]!.send(...firstEvents, ...remainingEvents)
  await openedStreams[6]!.end()
  expect(stepTexts(controller)).toEqual(['Researching: Night trains'])
})

test('a web page in place of the stream is no end: a network may want a sign-in first', async () => {
  const { fetch } = globalThis
  vi.stubGlobal('fetch', async () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } }))
  const controller = await startAndFlush()
  expect(controller.phase).toBe('waiting')
  vi.stubGlobal('fetch', fetch)
  await vi.advanceTimersByTimeAsync(1000)
  await openedStreams[0]!.send(...firstEvents, ...remainingEvents)
  await openedStreams[0]!.end()
  expect([controller.phase, stepTexts(controller)]).toEqual(['loaded', ['Researching: Night trains']])
})

test('a back end that refuses is asked four times, until the user asks again', async () => {
  status = 404
  const controller = await startAndFlush()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([openedStreams.length, controller.phase]).toEqual([4, 'failed'])
  status = 200
  controller.initTask(task, false)
  await flushEvents()
  await openedStreams[4]!.send(...firstEvents)
  expect(controller.phase).toBe('loading')
  controller.stop()
})

test.each(['break', 'end'] as const)(
  'a finished task is read from its dialogue, however long, when the %s of its stream came before that of the work',
  async (cut) => {
    const message = (type: string, json: object) => ({
      id: type,
      idx: 1,
      sender: 'llm',
      type,
      message: JSON.stringify(json),
    })
    const report = { type: 'report', payload: { text: 'a'.repeat(300_000) } }
    const controller = await startAndFlush()
    await openedStreams[0]!.send(...firstEvents)
    fakeBackend([
      getTaskHistory,
      () => ({
        messages: [
          message('search_urls', [{ name: 'Maps' }]),
          message('message', { workflow: { steps: [{ tasks: [report] }] } }),
          ...Array(600).fill(message('tag', { message: 'Look' })),
          5,
        ],
      }),
    ])
    controller.initTask(task, true)
    await openedStreams[0]![cut]()
    await vi.advanceTimersByTimeAsync(1000)
    expect([controller.phase, ...stepTexts(controller)]).toEqual([
      'loaded',
      ...Array(600).fill('Look'),
      `Writing research report: ${report.payload.text}`,
    ])
    expect(controller.steps.items.at(-1)!.sources).toEqual([{ name: 'Maps', url: '', favicon: '' }])
  },
)

test.each([
  { next: 'break', kept: ['Look'], after: [] },
  { next: 'end', kept: ['Look'], after: [] },
  { next: 'send', kept: ['Look'], after: [] },
  { next: 'break', kept: ['Look', 'Compare'], after: ['Compare'] },
] as const)(
  'an error stays when the list no longer has the task, and what has followed it shows ($next, $kept)',
  async ({ next, kept, after }) => {
    const messages = kept.toReversed().map((message, idx) => {
      return { id: `${idx}`, idx, sender: 'llm', type: 'tag', message: JSON.stringify({ message }) }
    })
    fakeBackend([getTaskHistory, () => ({ messages })])
    const controller = await startAndFlush()
    const error = { message: 'No more paper' }
    await openedStreams[0]!.send(['tool_tag', { message: 'Look' }], ['error', error], ['end_of_agent', {}])
    controller.initTask(task, true)
    await openedStreams[0]![next]()
    await vi.advanceTimersByTimeAsync(6000)
    expect([controller.phase, ...stepTexts(controller)]).toEqual([
      'loaded',
      'Look',
      '⚠️ Error: No more paper',
      ...after,
    ])
  },
)

test('the broken stream of a task that is finished by its status is not opened again', async () => {
  const controller = new TaskProcessExpandController()
  startedControllers.push(controller)
  controller.initTask({ ...task, status: 3 }, false)
  await flushEvents()
  await openedStreams[0]!.send(...firstEvents)
  await openedStreams[0]!.break()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(openedStreams).toHaveLength(1)
})

test('a go-ahead that didn’t get through is given again, however long the network is gone', async () => {
  const controller = await startAndFlush()
  await openedStreams[0]!.send(...firstEvents, goButtonEvent)
  await openedStreams[0]!.end()
  await vi.advanceTimersByTimeAsync(300)
  for (let tries = 0; tries < 5; tries++) {
    await openedStreams.at(-1)!.break()
    await vi.advanceTimersByTimeAsync(15_000)
  }
  expect(openedStreams.map(({ path }) => path).slice(1)).toEqual(Array(6).fill('/api/chat/stream'))
  await openedStreams.at(-1)!.send(...remainingEvents)
  await openedStreams.at(-1)!.end()
  expect([controller.phase, stepTexts(controller)]).toEqual(['loaded', ['Researching: Night trains']])
})

test('coming back to the app gives no go-ahead again', async () => {
  await startAndFlush()
  await openedStreams[0]!.send(...firstEvents, goButtonEvent)
  await vi.advanceTimersByTimeAsync(300)
  for (let returns = 0; returns < 2; returns++) {
    await vi.advanceTimersByTimeAsync(20_000)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await vi.advanceTimersByTimeAsync(1000)
  expect(openedStreams.map(({ path }) => path.slice(0, 11))).toEqual(
    ['resume', 'chat/s', 'resume', 'resume'].map((name) => `/api/${name}`),
  )
})

test('offers credits a second after they were missing', async () => {
  const events: unknown[] = []
  const end = eventBus.on(InsufficientCreditsEvent, (event) => events.push(event))
  await startAndFlush()
  await openedStreams[0]!.send(['upgrade_membership', { estimated_credits: 35 }])
  expect(events).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(events).toEqual([new InsufficientCreditsEvent('work', '35')])
  end()
})

test('leaves connections for the rest of the app: what nobody watches rests until it is opened again', async () => {
  const controllers = [0, 1, 2, 3].map(() => startController())
  controllers[0]!.isWatched = true
  await flushEvents()
  const fifth = startController()
  await flushEvents()
  const phases = () => [...controllers, fifth].map(({ phase }) => phase)
  expect(phases()).toEqual(['loading', 'idle', 'loading', 'loading', 'loading'])
  startController(controllers[1])
  expect(phases()).toEqual(['loading', 'loading', 'idle', 'loading', 'loading'])

  // Those that are all in sight take turns.
  for (const controller of [...controllers, fifth]) controller.isWatched = true
  const before = openedStreams.length
  startController(controllers[2])
  expect(phases()).toEqual(Array(5).fill('loading'))
  await vi.advanceTimersByTimeAsync(25_000)
  expect(openedStreams).toHaveLength(before + 6)
  expect(phases()).toEqual(Array(5).fill('loading'))
})

test('a task may have two streams, which count as such; answers to a go-ahead are not interrupted', async () => {
  const controllers = [0, 1, 2].map(() => startController())
  for (const controller of controllers) controller.isWatched = true
  await flushEvents()
  for (const connection of openedStreams.slice(0, 3)) await connection.send(...firstEvents, goButtonEvent)
  await vi.advanceTimersByTimeAsync(20_000)
  const open = openedStreams.filter(({ isOpen }) => isOpen)
  expect(open).toHaveLength(4)
  expect(openedStreams.filter(({ path }) => path === '/api/chat/stream')).toHaveLength(3)
  expect(open.filter(({ path }) => path === '/api/chat/stream')).toHaveLength(3)
})

test('however many tasks are opened, each is given its go-ahead once', async () => {
  const controllers = [0, 1, 2, 3].map(() => startController())
  await flushEvents()
  for (const connection of openedStreams.slice(0, 4)) await connection.send(...firstEvents, goButtonEvent)
  await vi.advanceTimersByTimeAsync(1000)
  const answers = () => openedStreams.filter(({ path }) => path === '/api/chat/stream')
  expect(answers()).toHaveLength(4)
  const fifth = startController()
  fifth.isWatched = true
  await vi.advanceTimersByTimeAsync(6000)
  for (const controller of controllers) startController(controller)
  await vi.advanceTimersByTimeAsync(6000)
  expect(answers()).toHaveLength(4)
  // It waits for the first that ends.
  const before = openedStreams.length
  await answers()[0]!.end()
  await vi.advanceTimersByTimeAsync(6000)
  expect(openedStreams.length).toBeGreaterThan(before)
  expect([answers().length, fifth.phase]).toEqual([4, 'loading'])
})
