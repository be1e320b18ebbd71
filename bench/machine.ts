import type { Page } from '@playwright/test'

/** In how many milliseconds the phone that is imitated does the piece of work. */
const phoneTime = 10
/** Others take so much of the machine that its times say nothing: the piece takes so many times as long as it could. */
const tooSlow = 1.5

/** Always the same piece: strings, a long sort, a map. Returns how long it took. */
function work(): number {
  const start = performance.now()
  const words = Array.from({ length: 6000 }, (_, at) => `word ${(at * 7919) % 6007}`).sort()
  const places = new Map(words.map((word, at) => [word, at]))
  if (words.some((word, at) => places.get(word) !== at)) throw new Error('This machine counts wrongly')
  return performance.now() - start
}

/** How fast this machine is, and whether it has time for us. */
export const machine = {
  /** How many times faster than a phone. */
  pace: 4,
  /** In milliseconds; undisturbed, which some of many tries are on the busiest machine. */
  best: 0,

  measure(): void {
    for (let run = 0; run < 50; run++) work()
    this.best = Math.min(...Array.from({ length: 200 }, work))
    this.pace = Math.max(1, phoneTime / this.best)
  },

  /** Returns the way to stop, which tells whether the machine was too busy to judge what was measured meanwhile. */
  watch(): () => boolean {
    const times: number[] = []
    const timer = setInterval(() => times.push(work()), 200)
    return () => {
      clearInterval(timer)
      return times.sort((a, b) => a - b)[Math.floor(times.length / 2)]! > this.best * tooSlow
    }
  },
}

/** From now on the page has a phone's processor, the same on every machine. */
export async function slowToPhone(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: machine.pace })
}
