/*
 * Counts the frames lost while swiping through photos, and compares them with the same swipes
 * through bare pages. Both pages stay open in one context and take turns in front, so that they
 * share the machine's conditions. `framesLost` records frame times inside the page and turns the
 * gaps between them into a count.
 */
import type { Page } from '@playwright/test'
import { touchGestures } from '../e2e/touchGestures'
import type { Benchmark } from './Benchmark'
import { throttleToPhone } from './machine'
import { medians } from './median'
import { servePage } from './servePage'

/** Turning through photos, against turning through empty pages, at a phone’s pace. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('viewer')
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    const [photos, bare] = await Promise.all(
      ['', '?bare'].map(async (kind) => {
        const page = await phone.newPage()
        await page.goto(app.url + kind)
        await page.locator('[data-index="0"]').waitFor()
        await throttleToPhone(page)
        return page
      }),
    )
    // One after the other, because the two pages would otherwise compete for the CPU and for the
    // foreground.
    const [withPhotos, without] = await medians(3, async () => [
      await framesLost(photos!),
      await framesLost(bare!),
    ])
    // The limit is relative: if the empty pages lose 3 frames, the photos may lose 8. A slow
    // machine raises both.
    return [
      { name: 'Frames lost in ten swipes between empty pages', value: without, unit: 'frames' },
      {
        name: 'The same between photos of 12 megapixels',
        value: withPhotos,
        unit: 'frames',
        limit: without + 5,
      },
    ]
  } finally {
    await phone.close()
    await app.close()
  }
}

/** A screen draws 60 a second; counted are those that did not come in time. */
async function framesLost(page: Page): Promise<number> {
  // Browsers pause `requestAnimationFrame` in background tabs, so the page has to be in front
  // before counting starts.
  await page.bringToFront()
  const fingers = await touchGestures(page)
  await page.evaluate(() => {
    const times: number[] = []
    // Every call puts a new array on `window`, so frames from an earlier round don't count again.
    Object.assign(window, { times })
    const count = (time: number) => {
      times.push(time)
      requestAnimationFrame(count)
    }
    requestAnimationFrame(count)
  })
  // Five swipes to the left, then five back to the right, so the next round can start from where
  // this one did.
  for (const [from, to] of [
    [340, 60],
    [60, 340],
  ] as const) {
    for (let swipe = 0; swipe < 5; swipe++) {
      await fingers.move([
        [from, 400],
        [to, 400],
      ])
      await page.waitForTimeout(800)
    }
  }
  return page.evaluate(() => {
    const { times } = window as unknown as { times: number[] }
    // A gap of 50 ms is three frames long, so two were lost. A gap of 16.7 ms adds nothing, and
    // the first time has no predecessor to compare with.
    return times.reduce(
      (lost, time, at) => lost + (at ? Math.round((time - times[at - 1]!) / (1000 / 60)) - 1 : 0),
      0,
    )
  })
}
