/*
 * Fires events at a fresh bus and compares one shared log with the expected order, which shows
 * when listeners run, which class they match and what a failing or unsubscribed one changes.
 */
import { expect, test, vi } from 'vitest'
import { EventBus } from './EventBus'

class Renamed {
  constructor(readonly name: string) {}
}
class RenamedTwice extends Renamed {}

test('delivers events asynchronously and in order, to current listeners of exactly that class', async () => {
  vi.stubGlobal('reportError', () => {})
  const bus = new EventBus()
  const log: string[] = []
  bus.fire(new Renamed('nobody listens'))
  bus.on(Renamed, () => {
    throw new Error('listener failed')
  })
  bus.on(Renamed, (event) => log.push(`a ${event.name}`))
  const unsubscribe = bus.on(Renamed, (event) => log.push(`b ${event.name}`))
  bus.onText((text) => log.push(text))

  bus.fire(new Renamed('1'))
  bus.fire(new RenamedTwice('derived'))
  bus.fire('hideFloatButton')
  log.push('fired')
  await Promise.resolve()
  bus.fire(new Renamed('2'))
  // The second event is already queued, but the bus checks the subscription again before delivery,
  // so "b 2" never appears.
  unsubscribe()
  await Promise.resolve()

  expect(log).toEqual(['fired', 'a 1', 'b 1', 'hideFloatButton', 'a 2'])
  vi.unstubAllGlobals()
})
