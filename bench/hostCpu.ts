import { Worker } from 'node:worker_threads'
import type { Page } from '@playwright/test'
import { timeCpuWork } from './cpuWork.mjs'
import { medianOf } from './median'

/** How long the emulated phone takes for the work in `timeCpuWork`. */
const phoneWorkMs = 10
/** If the work takes this many times as long as it could, the machine is too busy for reliable results. */
const busyFactor = 1.5

/** The speed and load of this machine. */
export const hostCpu = {
  /** How many times faster this machine is than a phone. */
  speedOverPhone: 4,
  /** The fastest of many runs, which even a busy machine doesn't interrupt. */
  bestWorkMs: 0,

  calibrate(): void {
    for (let run = 0; run < 50; run++) timeCpuWork()
    this.bestWorkMs = Math.min(...Array.from({ length: 200 }, timeCpuWork))
    this.speedOverPhone = Math.max(1, phoneWorkMs / this.bestWorkMs)
  },

  /** Returns a function that stops watching and returns true if the machine was too busy for reliable results. */
  watchLoad(): () => boolean {
    const times: number[] = []
    // In a worker, because this thread is busy with messages from the browsers.
    const worker = new Worker(new URL('./cpuWork.mjs', import.meta.url))
    worker.on('message', (time: number) => times.push(time))
    return () => {
      void worker.terminate()
      return medianOf(times) > this.bestWorkMs * busyFactor
    }
  },
}

/** Slows the page's CPU down to the speed of a phone, which is the same on every machine. */
export async function throttleCpuToPhone(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: hostCpu.speedOverPhone })
}
