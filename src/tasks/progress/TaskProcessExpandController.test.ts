/*
 * Runs the controller on fake timers and a fake `fetch`, so a test decides when a stream delivers,
 * breaks or ends and how much time passes. The shared `fetch` adds a `FakeStream` to
 * `openedStreams` for each request, in order of opening, and tests play the back end by indexing
 * into that list. The history of finished tasks comes from `fakeBackend` instead. Tests then
 * compare the controller's phase, its steps and the requests it made.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../../core/EventBus'
import { InsufficientCreditsEvent } from '../../core/events/InsufficientCreditsEvent'
import { NetworkStatusEvent } from '../../core/events/NetworkStatusEvent'
import { ErrorResponse, fakeBackend } from '../../core/testing/fakeBackend'
import { getFinishedTaskSteps } from '../../model/task/taskEndpoints'
import { TaskProcessExpandController } from './TaskProcessExpandController'

/**
 * Without an id, `send` writes no `id:` line.
 */
type TestEvent = [event: string, data: object, id?: number]

/** A request for a stream, and methods to control its response. */
interface FakeStream {
  path: string
  body: unknown
  /**
   * Becomes false on `break` and `end`, but also when the controller aborts the request.
   */
  isOpen: boolean
  send(...events: TestEvent[]): Promise<void>
  break(): Promise<void>
  end(): Promise<void>
}

let openedStreams: FakeStream[] = []
let startedControllers: TaskProcessExpandController[] = []
/**
 * Applies to requests made from now on. Those that are rejected are still listed in
 * `openedStreams`, so attempts can be counted.
 */
let status = 200
/**
 * The mode in `remark` has to turn up again in the body of the confirmation.
 */
const task = { task_id: 't', conversation_id: 'c/1', taskMode: 'process_list', remark: '{"mode":3}' } as const

/** Events are delivered in batches. */
const flushEvents = () => vi.advanceTimersByTimeAsync(50)

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('location', { origin: 'https://zorvi.test' })
  // Stays "visible" throughout; a return to the app is just a dispatched `visibilitychange`.
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }))
  openedStreams = []
  startedControllers = []
  status = 200
  // Loading the history fails unless a test replaces this response.
  fakeBackend([getFinishedTaskSteps, () => new ErrorResponse(500)])
  vi.stubGlobal('fetch', async (url: string, { body, signal }: RequestInit) => {
    let stream: ReadableStreamDefaultController<Uint8Array>
    const responseBody = new ReadableStream<Uint8Array>({
      // Runs inside the constructor of the stream, so `stream` is set before anything can use it.
      start(controller) {
        stream = controller
      },
    })
    // Only the first of `break`, `end` and abort has an effect, as closing a stream that is
    // already closed or failed would throw.
    const close = (step: () => void) => {
      if (connection.isOpen) step()
      connection.isOpen = false
    }
    const connection: FakeStream = {
      path: new URL(url).pathname,
      body: JSON.parse(String(body)),
      isOpen: true,
      // Delivers all events as one chunk. This throws once the stream is closed, so tests may only
      // send while it is open.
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
    // Like a real `fetch`, fails the body with the reason of the abort, so a pending read is
    // rejected.
    signal!.addEventListener('abort', () => close(() => stream.error(signal!.reason)))
    openedStreams.push(connection)
    return new Response(status === 200 ? responseBody : null, { status })
  })
})
afterEach(() => {
  // Comes first, while the clock and the globals are still the fakes that the controllers were
  // started with.
  for (const controller of startedControllers) controller.stop()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/**
 * With a controller that has already been started, this acts like opening its task again.
 */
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
/**
 * A step with text becomes "Researching: Night trains", and one without tasks just its title, such
 * as "Look".
 */
const stepTexts = ({ steps }: TaskProcessExpandController) =>
  steps.items.map(({ title, tasks }) => [title, ...tasks.map(({ content }) => content)].join(': '))

const firstEvents: TestEvent[] = [
  ['start_of_agent', { agent_name: 'researcher' }],
  ['message', { delta: { content: 'Night ' } }],
]
/**
 * The first delta completes the text of `firstEvents` to "Night trains". After the last event, the
 * end of the stream means that the task is loaded.
 */
const remainingEvents: TestEvent[] = [
  ['message', { delta: { content: 'trains' } }],
  ['final_session_state', {}],
]
/**
 * Makes the controller confirm the plan by opening a second stream with a message, for which the
 * tests allow 300 ms.
 */
const goButtonEvent: TestEvent = ['go_button', {}]

/** How the back end may assign event ids. */
const eventIdSchemes: [string, (events: TestEvent[], allEvents: TestEvent[]) => TestEvent[]][] = [
  [
    'across all streams',
    (events, allEvents) => events.map((event) => [event[0], event[1], allEvents.indexOf(event) + 1]),
  ],
  ['per stream', (events) => events.map(([event, data], index) => [event, data, index + 1])],
  ['not at all', (events) => events],
]

test.each(
  eventIdSchemes.flatMap(([where, addIds]) => [
    { where, addIds, how: 'replays everything', isRepeated: true },
    { where, addIds, how: 'continues', isRepeated: false },
  ]),
)(
  'shows each step once if the back end assigns ids $where and $how after a reconnect',
  async ({ addIds, isRepeated }) => {
    const step = (message: string): TestEvent => ['tool_tag', { message }]
    const resumed = [...firstEvents, goButtonEvent, step('Look'), step('Compare'), step('Report')]
    const confirmed = [step('Maps'), ['message', { content: 'Lisbon' }] as TestEvent, step('Prices')]
    // Ids across all streams are positions in this list. As events are found by identity, each
    // keeps its id when repeated: `goButtonEvent` has 3 and the "Maps" step 7.
    const allEvents = [...resumed, ...confirmed]
    // A back end that continues leaves out the first `receivedCount` events. With ids per stream,
    // it then counts from 1 again, so new events carry ids that were already used.
    const send = (connection: number, events: TestEvent[], receivedCount = 0) =>
      openedStreams[connection]!.send(...addIds(isRepeated ? events : events.slice(receivedCount), allEvents))

    const controller = await startAndFlush()
    await send(0, resumed.slice(0, 3))
    await vi.advanceTimersByTimeAsync(300)
    expect(openedStreams[1]).toMatchObject({
      path: '/api/chat/stream',
      body: { conversation_id: 'c/1', mode: 3, messages: [{ content: 'execute now' }] },
    })
    await send(1, confirmed.slice(0, 2))
    // Ids are added before slicing, so "Look" keeps its place in the stream and has id 4 in both
    // schemes.
    await openedStreams[0]!.send(...addIds(resumed, allEvents).slice(3, 4))
    await openedStreams[0]!.break()
    await openedStreams[1]!.break()
    expect(controller.phase).toBe('waiting')

    await vi.advanceTimersByTimeAsync(1000)
    // Four of these five events were received before the break, so only "Compare" is new.
    await send(2, resumed.slice(0, 5), 4)
    await send(3, confirmed, 2)
    await openedStreams[3]!.end()
    // One finished stream isn't enough: the task is loading until the other has ended too.
    expect(controller.phase).toBe('loading')
    await openedStreams[2]!.send(...addIds(resumed, allEvents).slice(5))
    await openedStreams[2]!.end()
    expect(controller.phase).toBe('loaded')
    expect(openedStreams.map(({ path }) => path.slice(0, 11))).toEqual(
      ['resume', 'chat/s', 'resume', 'chat/s'].map((name) => `/api/${name}`),
    )
    // Steps stand in order of arrival across both streams. "Lisbon" continues the text that began
    // with "Night ", although "Maps" came in between.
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

test('tolerates ten minutes of silence, and reopens a dead stream when the user returns to the app', async () => {
  const controller = await startAndFlush()
  const returnToForeground = () => document.dispatchEvent(new Event('visibilitychange'))
  await openedStreams[0]!.send(firstEvents[0]!)
  // Just short of ten minutes. The event that follows the return shows that the stream is alive,
  // so it is kept.
  await vi.advanceTimersByTimeAsync(590_000)
  returnToForeground()
  // Events that were sent while the phone was asleep arrive now.
  await openedStreams[0]!.send(firstEvents[1]!)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(openedStreams).toHaveLength(1)
  // This time nothing arrives after the return, and the stream is replaced within a second.
  returnToForeground()
  await vi.advanceTimersByTimeAsync(1000)
  await openedStreams[1]!.send(...firstEvents, ...remainingEvents)
  await openedStreams[1]!.end()
  expect([controller.phase, stepTexts(controller)]).toEqual(['loaded', ['Researching: Night trains']])
  // Longer than the tolerated silence, to show that a finished task isn't reopened.
  await vi.advanceTimersByTimeAsync(700_000)
  expect(openedStreams).toHaveLength(2)
})

test('retries with increasing delays while offline, and immediately when the connection is back', async () => {
  const controller = await startAndFlush()
  // The delays in seconds before each new attempt; they stop growing at 15.
  for (const wait of [1, 2, 3, 15, 15]) {
    const before = openedStreams.length
    await openedStreams.at(-1)!.break()
    // With the 50 ms that `break` takes, a delay of 1 s has run for 950 ms here and for 1050 ms
    // after the next advance.
    await vi.advanceTimersByTimeAsync(wait * 1000 - 100)
    expect(openedStreams).toHaveLength(before)
    await vi.advanceTimersByTimeAsync(100)
    expect(openedStreams).toHaveLength(before + 1)
  }
  await openedStreams.at(-1)!.break()
  eventBus.fire(new NetworkStatusEvent(['wifi']))
  await flushEvents()
  // The first stream, five delayed attempts and the immediate one.
  expect(openedStreams).toHaveLength(7)
  await openedStreams[6]!.send(...firstEvents, ...remainingEvents)
  await openedStreams[6]!.end()
  expect(stepTexts(controller)).toEqual(['Researching: Night trains'])
})

test('retries if a captive portal responds with a web page', async () => {
  const { fetch } = globalThis
  // The status is 200, so only the content can tell that this isn't an event stream. This `fetch`
  // records nothing, which is why the real attempt later is `openedStreams[0]`.
  vi.stubGlobal('fetch', async () => new Response('<html>', { headers: { 'Content-Type': 'text/html' } }))
  const controller = await startAndFlush()
  expect(controller.phase).toBe('waiting')
  vi.stubGlobal('fetch', fetch)
  await vi.advanceTimersByTimeAsync(1000)
  await openedStreams[0]!.send(...firstEvents, ...remainingEvents)
  await openedStreams[0]!.end()
  expect([controller.phase, stepTexts(controller)]).toEqual(['loaded', ['Researching: Night trains']])
})

test('gives up after four rejected requests, until the user retries', async () => {
  status = 404
  const controller = await startAndFlush()
  await vi.advanceTimersByTimeAsync(60_000)
  // Unlike broken connections, which are retried without such a limit, rejections end the attempts
  // after the fourth.
  expect([openedStreams.length, controller.phase]).toEqual([4, 'failed'])
  status = 200
  // Initializing the same task again starts over after a failure.
  controller.initTask(task, false)
  await flushEvents()
  await openedStreams[4]!.send(...firstEvents)
  expect(controller.phase).toBe('loading')
  controller.stop()
})

test.each(['break', 'end'] as const)(
  'loads a finished task from its history if the stream was incomplete (%s)',
  async (interruption) => {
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
    // The history lists the newest message first, so the steps come out reversed: 600 times
    // "Look", then the report, which gets the sources. The entry `5` isn't a message and is
    // skipped.
    fakeBackend([
      getFinishedTaskSteps,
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
    await openedStreams[0]![interruption]()
    await vi.advanceTimersByTimeAsync(1000)
    // "Night " is gone: the history replaces the steps of the incomplete stream instead of adding
    // to them.
    expect([controller.phase, ...stepTexts(controller)]).toEqual([
      'loaded',
      ...Array(600).fill('Look'),
      `Writing research report: ${report.payload.text}`,
    ])
    expect(controller.steps.items.at(-1)!.sources).toEqual([{ name: 'Maps', url: '', favicon: '' }])
  },
)

test.each([
  { next: 'break', history: ['Look'], addedSteps: [] },
  { next: 'end', history: ['Look'], addedSteps: [] },
  { next: 'send', history: ['Look'], addedSteps: [] },
  { next: 'break', history: ['Look', 'Compare'], addedSteps: ['Compare'] },
] as const)(
  'keeps an error when the task is finished, and adds later steps from the history ($next, $history)',
  async ({ next, history, addedSteps }) => {
    // `history` is written oldest first, whereas the back end lists the newest first.
    const messages = history.toReversed().map((message, idx) => {
      return { id: `${idx}`, idx, sender: 'llm', type: 'tag', message: JSON.stringify({ message }) }
    })
    fakeBackend([getFinishedTaskSteps, () => ({ messages })])
    const controller = await startAndFlush()
    const error = { message: 'No more paper' }
    await openedStreams[0]!.send(['tool_tag', { message: 'Look' }], ['error', error], ['end_of_agent', {}])
    controller.initTask(task, true)
    // `send` without events delivers an empty chunk and leaves the stream open, so here the task
    // must settle without an end or a break.
    await openedStreams[0]![next]()
    await vi.advanceTimersByTimeAsync(6000)
    // "Look" isn't doubled, and the error stays although the history doesn't contain it.
    expect([controller.phase, ...stepTexts(controller)]).toEqual([
      'loaded',
      'Look',
      '⚠️ Error: No more paper',
      ...addedSteps,
    ])
  },
)

test('does not reopen a broken stream of a task whose status is "finished"', async () => {
  const controller = new TaskProcessExpandController()
  startedControllers.push(controller)
  // Status 3 means finished.
  controller.initTask({ ...task, status: 3 }, false)
  await flushEvents()
  await openedStreams[0]!.send(...firstEvents)
  await openedStreams[0]!.break()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(openedStreams).toHaveLength(1)
})

test('repeats a confirmation that did not get through until the connection is back', async () => {
  const controller = await startAndFlush()
  await openedStreams[0]!.send(...firstEvents, goButtonEvent)
  await openedStreams[0]!.end()
  await vi.advanceTimersByTimeAsync(300)
  // Five failures are more than the four rejections after which a request is given up. 15 seconds
  // cover even the longest delay.
  for (let tries = 0; tries < 5; tries++) {
    await openedStreams.at(-1)!.break()
    await vi.advanceTimersByTimeAsync(15_000)
  }
  // The first confirmation and five repetitions. The ended first stream isn't opened again.
  expect(openedStreams.map(({ path }) => path).slice(1)).toEqual(Array(6).fill('/api/chat/stream'))
  await openedStreams.at(-1)!.send(...remainingEvents)
  await openedStreams.at(-1)!.end()
  expect([controller.phase, stepTexts(controller)]).toEqual(['loaded', ['Researching: Night trains']])
})

test('does not repeat a confirmation when the app returns from the background', async () => {
  await startAndFlush()
  await openedStreams[0]!.send(...firstEvents, goButtonEvent)
  await vi.advanceTimersByTimeAsync(300)
  for (let returns = 0; returns < 2; returns++) {
    await vi.advanceTimersByTimeAsync(20_000)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await vi.advanceTimersByTimeAsync(1000)
  // Each return replaces a silent stream with a `resume` request. The confirmation posts a
  // message, so sending it again would tell the assistant twice.
  expect(openedStreams.map(({ path }) => path.slice(0, 11))).toEqual(
    ['resume', 'chat/s', 'resume', 'resume'].map((name) => `/api/${name}`),
  )
})

test('offers credits one second after they have run out', async () => {
  const events: unknown[] = []
  const unsubscribe = eventBus.on(InsufficientCreditsEvent, (event) => events.push(event))
  await startAndFlush()
  await openedStreams[0]!.send(['upgrade_membership', { estimated_credits: 35 }])
  // Nothing is fired right away; the event follows within the next second, with the credits as a
  // string.
  expect(events).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(events).toEqual([new InsufficientCreditsEvent('work', '35')])
  unsubscribe()
})

test('limits the number of connections, and pauses tasks in the background until they are opened again', async () => {
  const controllers = [0, 1, 2, 3].map(() => startController())
  controllers[0]!.isWatched = true
  await flushEvents()
  const fifth = startController()
  await flushEvents()
  const phases = () => [...controllers, fifth].map(({ phase }) => phase)
  // Four connections are allowed. The fifth task takes that of the second, the oldest that isn't
  // being watched.
  expect(phases()).toEqual(['loading', 'idle', 'loading', 'loading', 'loading'])
  startController(controllers[1])
  // Opening the second task again now pauses the third, the next oldest without a watcher.
  expect(phases()).toEqual(['loading', 'loading', 'idle', 'loading', 'loading'])

  // If all tasks are being watched, they take turns.
  for (const controller of [...controllers, fifth]) controller.isWatched = true
  const before = openedStreams.length
  startController(controllers[2])
  expect(phases()).toEqual(Array(5).fill('loading'))
  await vi.advanceTimersByTimeAsync(25_000)
  // Six more requests for five tasks show that connections are passed on, while no task appears
  // paused.
  expect(openedStreams).toHaveLength(before + 6)
  expect(phases()).toEqual(Array(5).fill('loading'))
})

test('counts both streams of a task, and never interrupts the response to a confirmation', async () => {
  const controllers = [0, 1, 2].map(() => startController())
  for (const controller of controllers) controller.isWatched = true
  await flushEvents()
  // `slice` copies the list, which grows during the loop as confirmations open.
  for (const connection of openedStreams.slice(0, 3)) await connection.send(...firstEvents, goButtonEvent)
  await vi.advanceTimersByTimeAsync(20_000)
  const open = openedStreams.filter(({ isOpen }) => isOpen)
  // Three tasks with two streams each would need six connections. The confirmations keep three of
  // the four, which leaves one for the resumed streams.
  expect(open).toHaveLength(4)
  expect(openedStreams.filter(({ path }) => path === '/api/chat/stream')).toHaveLength(3)
  expect(open.filter(({ path }) => path === '/api/chat/stream')).toHaveLength(3)
})

test('confirms each task only once, however many are open', async () => {
  const controllers = [0, 1, 2, 3].map(() => startController())
  await flushEvents()
  for (const connection of openedStreams.slice(0, 4)) await connection.send(...firstEvents, goButtonEvent)
  await vi.advanceTimersByTimeAsync(1000)
  const getConfirmations = () => openedStreams.filter(({ path }) => path === '/api/chat/stream')
  // The confirmations now occupy all four connections, and none of them may be interrupted for the
  // fifth task, even though it is being watched.
  expect(getConfirmations()).toHaveLength(4)
  const fifth = startController()
  fifth.isWatched = true
  await vi.advanceTimersByTimeAsync(6000)
  // Opening a confirmed task again must not confirm it again.
  for (const controller of controllers) startController(controller)
  await vi.advanceTimersByTimeAsync(6000)
  expect(getConfirmations()).toHaveLength(4)
  // The fifth task waits until another stream ends.
  const before = openedStreams.length
  await getConfirmations()[0]!.end()
  await vi.advanceTimersByTimeAsync(6000)
  expect(openedStreams.length).toBeGreaterThan(before)
  // The freed connection lets the fifth task load, still without another confirmation.
  expect([getConfirmations().length, fifth.phase]).toEqual([4, 'loading'])
})
