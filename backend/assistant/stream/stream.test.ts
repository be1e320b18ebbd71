import { expect, test } from 'vitest'
import { SseTransformer } from '../../../src/core/api/stream/SseTransformer'
import { replayHistory } from '../../../src/tasks/progress/replayHistory'
import { TaskSteps } from '../../../src/tasks/progress/TaskSteps'
import { Store } from '../../Store'
import { Material, type Product } from '../products/Product'
import { describeWork, type Turn } from './describeWork'
import { dialogueOf } from './dialogueOf'
import { Works } from './Works'

const material = (kind: Product['kind']) =>
  new Material({ id: 'c', title: 'Night trains', kind, madeAt: 0 }, 'http://localhost:1')

async function listen(works: Works, person = 'ana', toldAsAnswer = false) {
  const transformer = new SseTransformer()
  const events = []
  for await (const text of works.tell('c', person, toldAsAnswer)) {
    events.push(...transformer.read(new TextEncoder().encode(text)))
  }
  return events
}

const begin = (kind: Product['kind'], turn?: Turn) => {
  const works = new Works(new Store(), new AbortController().signal, { isHurried: true })
  works.begin('c', 'group', describeWork(material(kind), 'ana', turn))
  return works
}

test.each(['research', 'slides', 'picture', 'film'] as const)(
  'the app understands how a %s is made, live and afterwards',
  async (kind) => {
    const works = begin(kind)
    const steps = new TaskSteps()
    for (const event of await listen(works)) steps.take(event)
    const titles = steps.items.map(({ title }) => title)
    expect(titles.length).toBeGreaterThan(3)
    expect(steps.items.filter(({ tasks }) => tasks.length > 0).length).toBeGreaterThan(2)
    expect(steps.rainbowText).toBe('')

    const replayed = replayHistory(dialogueOf(works.get('c')!.events)).map(({ title }) => title)
    expect(new Set(replayed).size).toBe(replayed.length)
    expect(replayed.length).toBeGreaterThan(3)
    // What was planned stands below the planning.
    expect(replayed.indexOf('Generating plan schedule')).toBeLessThan(1)
  },
)

test('everybody hears the same; only who asked is offered credits, and who gives the go-ahead is answered', async () => {
  const works = begin('picture', 'limit')
  const [own, others] = await Promise.all([listen(works), listen(works, 'ben')])
  expect(others).toEqual(own.filter(({ event }) => event !== 'upgrade_membership'))
  expect(others).toHaveLength(own.length - 1)

  const research = new Works(new Store(), new AbortController().signal, { isHurried: false })
  const doing = { event: 'rainbow_fonts', data: {}, after: 0 }
  research.begin('c', 'group', { events: [doing, { ...doing, isAnswer: true }, { ...doing, after: 300 }] })
  expect(await listen(research, 'ben', true)).toHaveLength(1)
  expect(await listen(research)).toHaveLength(2)
  // By now it is doing something else.
  expect(await listen(research, 'ben', true)).toEqual([])
})

test('who was cut off hears everything at the next try, also from a back end that was started anew', async () => {
  const store = new Store()
  const start = () => new Works(store, new AbortController().signal, { isHurried: true })
  // Who comes after the cut isn't cut off: a busy machine needs a while until it listens.
  const events = ['a', 'b', 'c'].map((event) => ({ event, data: {}, after: 150, isCut: event === 'b' }))
  const works = start()
  works.begin('c', 'group', { events, isSlow: true })
  await expect(listen(works)).rejects.toThrow('Cut off')
  expect((await listen(start())).map(({ event }) => event)).toEqual(['a', 'b', 'c'])
})

test('what is stopped ends at once, for whoever watches and whoever waits', async () => {
  const works = new Works(new Store(), new AbortController().signal, { isHurried: false })
  const events = ['a', 'b', 'c'].map((event, index) => ({ event, data: {}, after: index * 60_000 }))
  works.begin('c', 'group', { events })
  const heard = listen(works)
  const end = works.end('c')
  setTimeout(() => works.stop('c'), 20)
  expect((await heard).map(({ event }) => event)).toEqual(['a', 'final_session_state'])
  await end
})
