/*
 * Fills two messaging clients in one browser page, one with 500 groups and one with 5, and then
 * times them there. The clients stay on the page's `window`, because each later step reaches them
 * through a `page.evaluate` of its own. History is loaded before anything is timed, so all timings
 * see full stores.
 */
import type { Benchmark } from './Benchmark'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { measureMedian } from './median'
import { servePage } from './servePage'

/**
 * Only a type. The served page has to define `Device` as a global, because the callbacks of
 * `page.evaluate` run there.
 */
declare const Device: new (
  name: string,
  groupCount: number,
) => {
  loadHistory(count: number): Promise<void>
  receiveMissed(count: number): Promise<void>
  timeOf(action: 'list' | 'open' | 'arrive'): Promise<number>
}

/** The messaging client with 200,000 stored messages in 500 groups, compared to 5 groups. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('messages')
  const phone = await newContext({ serviceWorkers: 'block' })
  const page = await phone.newPage()
  try {
    await page.goto(app.url)
    await page.evaluate(async () => {
      const devices = { large: new Device('large', 500), small: new Device('small', 5) }
      Object.assign(window, { devices })
      await devices.small.loadHistory(2000)
      await devices.large.loadHistory(190_000)
    })
    // Each of the three runs delivers another 10,000 messages to the same client. The result is
    // already scaled to a phone, so the page isn't throttled.
    const longestTask = await measureMinimum(3, () =>
      longestTaskOnPhone(page, () =>
        page.evaluate(() => (window as unknown as Devices).devices.large.receiveMissed(10_000)),
      ),
    )
    // The names go in as an argument, because a function sent to the page can't see variables of
    // this process.
    const time = (device: 'large' | 'small', action: 'list' | 'open' | 'arrive') =>
      measureMedian(21, () =>
        page.evaluate(([device, action]) => (window as unknown as Devices).devices[device].timeOf(action), [
          device,
          action,
        ] as const),
      )
    // The array awaits its values one after another, so no two timings overlap.
    return [
      { name: 'Longest task while 10,000 missed messages arrive', value: longestTask, unit: 'ms', limit: 50 },
      {
        name: 'Loading the list of 500 conversations',
        value: await time('large', 'list'),
        unit: 'ms',
        limit: 100,
      },
      {
        name: 'Loading a conversation, 200,000 stored messages',
        value: await time('large', 'open'),
        unit: 'ms',
        limit: 50,
      },
      {
        name: 'Receiving a message, 500 groups',
        value: await time('large', 'arrive'),
        unit: 'ms',
        limit: 50,
      },
      { name: 'Receiving a message, 5 groups', value: await time('small', 'arrive'), unit: 'ms' },
    ]
  } finally {
    await phone.close()
    await app.close()
  }
}

interface Devices {
  devices: Record<'large' | 'small', InstanceType<typeof Device>>
}
