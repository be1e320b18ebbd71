import { Worker } from 'node:worker_threads'
import type { Page } from '@playwright/test'
import { middle } from './median'
import { pieceOfWork } from './pieceOfWork.mjs'

/** In how many milliseconds the phone that is imitated does the piece of work. */
const phoneTime = 10
/** Others take so much of the machine that its times say nothing: the piece takes so many times as long as it could. */
const tooSlow = 1.5

/** How fast this machine is, and whether it has time for us. */
export const machine = {
  /** How many times faster than a phone. */
  pace: 4,
  /** In milliseconds; undisturbed, which some of many tries are on the busiest machine. */
  best: 0,

  measure(): void {
    for (let run = 0; run < 50; run++) pieceOfWork()
    this.best = Math.min(...Array.from({ length: 200 }, pieceOfWork))
    this.pace = Math.max(1, phoneTime / this.best)
  },

  /** Returns the way to stop, which tells whether the machine was too busy to judge what was measured meanwhile. */
  watch(): () => boolean {
    const times: number[] = []
    // Apart from this thread, which takes in a lot of what browsers tell.
    const worker = new Worker(new URL('./pieceOfWork.mjs', import.meta.url))
    worker.on('message', (time: number) => times.push(time))
    return () => {
      void worker.terminate()
      return middle(times) > this.best * tooSlow
    }
  },
}

/** From now on the page has a phone's processor, the same on every machine. */
export async function slowToPhone(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: machine.pace })
}
