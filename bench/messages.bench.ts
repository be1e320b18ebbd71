/*
 * Runs two `Device` objects of different size side by side in a served page and reports how long
 * their work takes. Setup stores both on `window`, and the later measurements find them there by
 * the keys `large` and `small`. The small one gives a value to compare with, to show whether the
 * number of groups matters.
 */
import type { Benchmark } from './Benchmark'
import { longestTaskWhile } from './longestTaskWhile'
import { median } from './median'
import { minimum } from './minimum'
import { servePage } from './servePage'

/**
 * Describes a global of the page to TypeScript. Nothing is imported, so this has to match what the
 * page defines.
 */
declare const Device: new (
  name: string,
  groups: number,
) => {
  loadHistory(count: number): Promise<void>
  receiveMissed(count: number): Promise<void>
  timeOf(act: 'list' | 'open' | 'arrive'): Promise<number>
}

/** A device that has kept 200,000 messages of 500 groups, and one with 5 groups beside it. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('messages')
  const phone = await newContext({ serviceWorkers: 'block' })
  const page = await phone.newPage()
  try {
    await page.goto(app.url)
    await page.evaluate(async () => {
      const devices = { large: new Device('large', 500), small: new Device('small', 5) }
      // The objects can't be returned to this process, because `page.evaluate` only passes
      // serializable values.
      Object.assign(window, { devices })
      await devices.small.loadHistory(2000)
      await devices.large.loadHistory(190_000)
    })
    // The runs build on each other: the same device receives 10,000 more messages each time.
    const longest = await minimum(3, () =>
      longestTaskWhile(page, () =>
        page.evaluate(() => (window as unknown as Devices).devices.large.receiveMissed(10_000)),
      ),
    )
    const time = (device: 'large' | 'small', act: 'list' | 'open' | 'arrive') =>
      median(21, () =>
        page.evaluate(([device, act]) => (window as unknown as Devices).devices[device].timeOf(act), [
          device,
          act,
        ] as const),
      )
    return [
      { name: 'Longest task while 10,000 missed messages arrive', value: longest, unit: 'ms', limit: 50 },
      {
        name: 'List of 500 conversations from the device',
        value: await time('large', 'list'),
        unit: 'ms',
        limit: 100,
      },
      {
        name: 'Newest page of one among 200,000 messages',
        value: await time('large', 'open'),
        unit: 'ms',
        limit: 50,
      },
      {
        name: 'An arriving message, with 500 groups',
        value: await time('large', 'arrive'),
        unit: 'ms',
        limit: 50,
      },
      { name: 'The same with 5 groups', value: await time('small', 'arrive'), unit: 'ms' },
    ]
  } finally {
    // Runs after a failure too, and closes the browser before the server that its page came from.
    await phone.close()
    await app.close()
  }
}

interface Devices {
  devices: Record<'large' | 'small', InstanceType<typeof Device>>
}
