import { Worker } from 'node:worker_threads'
import type { Page } from '@playwright/test'
import { pieceOfWork } from './cpuWork.mjs'
import { medianOf } from './median'

/** In how many milliseconds the phone that is imitated does the piece of work. */
const phoneWorkMs = 10
/** Others take so much of the machine that its times say nothing: the piece takes so many times as long as it could. */
const busyFactor = 1.5

/** How fast this machine is, and whether it has time for us. */
export const machine = {
  /** How many times faster than a phone. */
  speedOverPhone: 4,
  /** In milliseconds; undisturbed, which some of many tries are on the busiest machine. */
  bestWorkMs: 0,

  calibrate(): void {
    for (let run = 0; run < 50; run++) pieceOfWork()
    this.bestWorkMs = Math.min(...Array.from({ length: 200 }, pieceOfWork))
    this.speedOverPhone = Math.max(1, phoneWorkMs / this.bestWorkMs)
  },

  /** Returns the way to stop, which tells whether the machine was too busy to judge what was measured meanwhile. */
  watchLoad(): () => boolean {
    const times: number[] = []
    // Apart from this thread, which takes in a lot of what browsers tell.
    const worker = new Worker(new URL('./cpuWork.mjs', import.meta.url))
    worker.on('message', (time: number) => times.push(time))
    return () => {
      void worker.terminate()
      return medianOf(times) > this.bestWorkMs * busyFactor
    }
  },
}

/** From now on the page has a phone's processor, the same on every machine. */
export async function throttleToPhone(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: machine.speedOverPhone })
}
