/*
 * Counts dropped frames while swiping through large photos, and again through empty pages as a
 * baseline for what the pager and the machine cost by themselves. Both pages are opened and slowed
 * down once, then measured in turn in three rounds. The limit depends on the baseline: with 4
 * frames dropped on empty pages, photos may drop 9.
 */
import type { Page } from '@playwright/test'
import { touchGestures } from '../e2e/touchGestures'
import type { Benchmark } from './Benchmark'
import { throttleCpuToPhone } from './hostCpu'
import { measureMedians } from './median'
import { servePage } from './servePage'

/** Swiping through photos, compared to swiping through empty pages. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('viewer')
  const phone = await newContext({ serviceWorkers: 'block' })
  try {
    const [photosPage, emptyPage] = await Promise.all(
      ['', '?bare'].map(async (query) => {
        const page = await phone.newPage()
        await page.goto(app.url + query)
        await page.locator('[data-index="0"]').waitFor()
        await throttleCpuToPhone(page)
        return page
      }),
    )
    // Awaited one after the other, because both pages are in one browser and just one can be in
    // front.
    const [droppedWithPhotos, droppedWithout] = await measureMedians(3, async () => [
      await countDroppedFrames(photosPage!),
      await countDroppedFrames(emptyPage!),
    ])
    return [
      { name: 'Dropped frames in ten swipes between empty pages', value: droppedWithout, unit: 'frames' },
      {
        name: 'Dropped frames between photos of 12 megapixels',
        value: droppedWithPhotos,
        unit: 'frames',
        limit: droppedWithout + 5,
      },
    ]
  } finally {
    await phone.close()
    await app.close()
  }
}

/** Counts the frames that are missing from 60 per second. */
async function countDroppedFrames(page: Page): Promise<number> {
  // A page in the background gets few or no animation frames, which would count as dropped.
  await page.bringToFront()
  const gestures = await touchGestures(page)
  // Starts a new list in each call. A loop from an earlier call keeps its own list, so it doesn't
  // add times to this one.
  await page.evaluate(() => {
    const times: number[] = []
    Object.assign(window, { times })
    const logFrame = (time: number) => {
      times.push(time)
      requestAnimationFrame(logFrame)
    }
    requestAnimationFrame(logFrame)
  })
  // Five swipes to the left and five back, so the pager ends where it began and the next round
  // starts equal. Five stay within the 12 pages.
  for (const [from, to] of [
    [340, 60],
    [60, 340],
  ] as const) {
    for (let swipe = 0; swipe < 5; swipe++) {
      await gestures.move([
        [from, 400],
        [to, 400],
      ])
      // Leaves time for the pager to settle, and these frames count too.
      await page.waitForTimeout(800)
    }
  }
  return page.evaluate(() => {
    const { times } = window as unknown as { times: number[] }
    // A gap of 50 ms is three frames long, so two were dropped, while 16.7 ms gives 0. The first
    // time has no predecessor and adds nothing.
    return times.reduce(
      (dropped, time, index) =>
        dropped + (index ? Math.round((time - times[index - 1]!) / (1000 / 60)) - 1 : 0),
      0,
    )
  })
}
