/*
 * Registers a class that logs its life-cycle hooks, each time in a locator of its own, to check
 * that repeated `put` and `delete` calls have no further effect and that tags separate instances.
 */
import { expect, test } from 'vitest'
import { ServiceLocator } from './ServiceLocator'

class Player {
  log: string[] = []
  onInit() {
    this.log.push('init')
  }
  onReady() {
    this.log.push('ready')
  }
  onClose() {
    this.log.push('close')
  }
}

test('keeps the first registration and runs its life cycle once', async () => {
  const locator = new ServiceLocator()
  const first = locator.put(Player, () => new Player())
  expect(locator.put(Player, () => new Player())).toBe(first)
  expect(first.log).toEqual(['init'])
  // Lets the queued `onReady` run. If the service were deleted before that, the locator would skip
  // the hook.
  await Promise.resolve()
  locator.delete(Player)
  locator.delete(Player)

  expect(first.log).toEqual(['init', 'ready', 'close'])
  expect(locator.isRegistered(Player)).toBe(false)
  expect(() => locator.find(Player)).toThrow('Player is not registered')
})

test('tells services of one class apart by tag', () => {
  const locator = new ServiceLocator()
  const [plain, tagged] = [
    locator.put(Player, () => new Player()),
    locator.put(Player, () => new Player(), 'g1'),
  ]
  locator.delete(Player)

  expect(tagged).not.toBe(plain)
  expect(locator.find(Player, 'g1')).toBe(tagged)
  expect(locator.isRegistered(Player)).toBe(false)
})
