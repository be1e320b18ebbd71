import { expect, test } from 'vitest'
import { SseTransformer } from '../../../src/core/api/stream/SseTransformer'
import { stepsFromHistory } from '../../../src/tasks/progress/stepsFromHistory'
import { TaskSteps } from '../../../src/tasks/progress/TaskSteps'
import { Store } from '../../Store'
import { type Product, ProductContent } from '../products/Product'
import { buildProductProgress, type SimulatedProblem } from './buildProductProgress'
import { eventsToHistory } from './eventsToHistory'
import { ProgressStreams } from './ProgressStreams'

const contentFor = (kind: Product['kind']) =>
  new ProductContent({ id: 'c', title: 'Night trains', kind, madeAt: 0 }, 'http://localhost:1')

async function collectEvents(progressStreams: ProgressStreams, userId = 'ana', isForAnswer = false) {
  const transformer = new SseTransformer()
  const events = []
  for await (const text of progressStreams.streamEvents('c', userId, isForAnswer)) {
    events.push(...transformer.decode(new TextEncoder().encode(text)))
  }
  return events
}

const startProgress = (kind: Product['kind'], problem?: SimulatedProblem) => {
  const progressStreams = new ProgressStreams(new Store(), new AbortController().signal, {
    skipsDelays: true,
  })
  progressStreams.start('c', 'group', buildProductProgress(contentFor(kind), 'ana', problem))
  return progressStreams
}

test.each(['research', 'slides', 'picture', 'film'] as const)(
  'shows the steps of making a %s in the app, both live and from history',
  async (kind) => {
    const progressStreams = startProgress(kind)
    const steps = new TaskSteps()
    for (const event of await collectEvents(progressStreams)) steps.handleEvent(event)
    const titles = steps.items.map(({ title }) => title)
    expect(titles.length).toBeGreaterThan(3)
    expect(steps.items.filter(({ tasks }) => tasks.length > 0).length).toBeGreaterThan(2)
    expect(steps.rainbowText).toBe('')

    const replayed = stepsFromHistory(eventsToHistory(progressStreams.get('c')!.events)).map(
      ({ title }) => title,
    )
    expect(new Set(replayed).size).toBe(replayed.length)
    expect(replayed.length).toBeGreaterThan(3)
    // The plan comes first.
    expect(replayed.indexOf('Generating plan schedule')).toBeLessThan(1)
  },
)

test('sends all users the same events, except for the upgrade offer and the answer to the button to continue', async () => {
  const progressStreams = startProgress('picture', 'limit')
  const [askerEvents, otherEvents] = await Promise.all([
    collectEvents(progressStreams),
    collectEvents(progressStreams, 'ben'),
  ])
  expect(otherEvents).toEqual(askerEvents.filter(({ event }) => event !== 'upgrade_membership'))
  expect(otherEvents).toHaveLength(askerEvents.length - 1)

  const timedStreams = new ProgressStreams(new Store(), new AbortController().signal, { skipsDelays: false })
  const status = { event: 'rainbow_fonts', data: {}, after: 0 }
  timedStreams.start('c', 'group', {
    events: [status, { ...status, isAnswer: true }, { ...status, after: 300 }],
  })
  expect(await collectEvents(timedStreams, 'ben', true)).toHaveLength(1)
  expect(await collectEvents(timedStreams)).toHaveLength(2)
  // The task has started the next step.
  expect(await collectEvents(timedStreams, 'ben', true)).toEqual([])
})

test('streams all events again after a lost connection, even if the back end was restarted', async () => {
  const store = new Store()
  const start = () => new ProgressStreams(store, new AbortController().signal, { skipsDelays: true })
  // Only clients that are waiting for the event are disconnected. The delay leaves a busy machine enough time to
  // connect.
  const events = ['a', 'b', 'c'].map((event) => ({ event, data: {}, after: 150, isCut: event === 'b' }))
  const progressStreams = start()
  progressStreams.start('c', 'group', { events, isSlow: true })
  await expect(collectEvents(progressStreams)).rejects.toThrow('Cut off')
  expect((await collectEvents(start())).map(({ event }) => event)).toEqual(['a', 'b', 'c'])
})

test('ends the stream and resolves `waitUntilDone` at once when a task is stopped', async () => {
  const progressStreams = new ProgressStreams(new Store(), new AbortController().signal, {
    skipsDelays: false,
  })
  const events = ['a', 'b', 'c'].map((event, index) => ({ event, data: {}, after: index * 60_000 }))
  progressStreams.start('c', 'group', { events })
  const receivedEvents = collectEvents(progressStreams)
  const end = progressStreams.waitUntilDone('c')
  setTimeout(() => progressStreams.stop('c'), 20)
  expect((await receivedEvents).map(({ event }) => event)).toEqual(['a', 'final_session_state'])
  await end
})
