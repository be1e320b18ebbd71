import { expect, test } from 'vitest'
import { SseTransformer } from '../../../src/core/api/stream/SseTransformer'
import { stepsFromHistory } from '../../../src/tasks/progress/stepsFromHistory'
import { TaskSteps } from '../../../src/tasks/progress/TaskSteps'
import { Store } from '../../Store'
import { type Product, ProductContent } from '../products/Product'
import { buildProductProgress, type SimulatedProblem } from './buildProductProgress'
import { eventsToHistory } from './eventsToHistory'
import { ProgressStreams } from './ProgressStreams'

const material = (kind: Product['kind']) =>
  new ProductContent({ id: 'c', title: 'Night trains', kind, madeAt: 0 }, 'http://localhost:1')

async function collectEvents(works: ProgressStreams, person = 'ana', toldAsAnswer = false) {
  const transformer = new SseTransformer()
  const events = []
  for await (const text of works.streamEvents('c', person, toldAsAnswer)) {
    events.push(...transformer.decode(new TextEncoder().encode(text)))
  }
  return events
}

const startProgress = (kind: Product['kind'], turn?: SimulatedProblem) => {
  const works = new ProgressStreams(new Store(), new AbortController().signal, { skipsDelays: true })
  works.start('c', 'group', buildProductProgress(material(kind), 'ana', turn))
  return works
}

test.each(['research', 'slides', 'picture', 'film'] as const)(
  'the app understands how a %s is made, live and afterwards',
  async (kind) => {
    const works = startProgress(kind)
    const steps = new TaskSteps()
    for (const event of await collectEvents(works)) steps.handleEvent(event)
    const titles = steps.items.map(({ title }) => title)
    expect(titles.length).toBeGreaterThan(3)
    expect(steps.items.filter(({ tasks }) => tasks.length > 0).length).toBeGreaterThan(2)
    expect(steps.rainbowText).toBe('')

    const replayed = stepsFromHistory(eventsToHistory(works.get('c')!.events)).map(({ title }) => title)
    expect(new Set(replayed).size).toBe(replayed.length)
    expect(replayed.length).toBeGreaterThan(3)
    // What was planned stands below the planning.
    expect(replayed.indexOf('Generating plan schedule')).toBeLessThan(1)
  },
)

test('everybody hears the same; only who asked is offered credits, and who gives the go-ahead is answered', async () => {
  const works = startProgress('picture', 'limit')
  const [own, others] = await Promise.all([collectEvents(works), collectEvents(works, 'ben')])
  expect(others).toEqual(own.filter(({ event }) => event !== 'upgrade_membership'))
  expect(others).toHaveLength(own.length - 1)

  const research = new ProgressStreams(new Store(), new AbortController().signal, { skipsDelays: false })
  const doing = { event: 'rainbow_fonts', data: {}, after: 0 }
  research.start('c', 'group', { events: [doing, { ...doing, isAnswer: true }, { ...doing, after: 300 }] })
  expect(await collectEvents(research, 'ben', true)).toHaveLength(1)
  expect(await collectEvents(research)).toHaveLength(2)
  // By now it is doing something else.
  expect(await collectEvents(research, 'ben', true)).toEqual([])
})

test('who was cut off hears everything at the next try, also from a back end that was started anew', async () => {
  const store = new Store()
  const start = () => new ProgressStreams(store, new AbortController().signal, { skipsDelays: true })
  // Who comes after the cut isn't cut off: a busy machine needs a while until it listens.
  const events = ['a', 'b', 'c'].map((event) => ({ event, data: {}, after: 150, isCut: event === 'b' }))
  const works = start()
  works.start('c', 'group', { events, isSlow: true })
  await expect(collectEvents(works)).rejects.toThrow('Cut off')
  expect((await collectEvents(start())).map(({ event }) => event)).toEqual(['a', 'b', 'c'])
})

test('what is stopped ends at once, for whoever watches and whoever waits', async () => {
  const works = new ProgressStreams(new Store(), new AbortController().signal, { skipsDelays: false })
  const events = ['a', 'b', 'c'].map((event, index) => ({ event, data: {}, after: index * 60_000 }))
  works.start('c', 'group', { events })
  const heard = collectEvents(works)
  const end = works.waitUntilDone('c')
  setTimeout(() => works.stop('c'), 20)
  expect((await heard).map(({ event }) => event)).toEqual(['a', 'final_session_state'])
  await end
})
