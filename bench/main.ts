// Measures what people feel and prints it as a table: `npm run bench`, or `npm run bench opening` for one file.
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium } from '@playwright/test'
import { StandIn } from '../e2e/StandIn'
import config from '../playwright.config'
import type { Benchmark, Figure } from './Benchmark'
import { machine } from './machine'

const { launchOptions, ...phone } = config.use!
const wanted = process.argv.slice(2)
const files = readdirSync(import.meta.dirname).filter((file) => file.endsWith('.bench.ts'))

for (const file of files) {
  if (wanted.length && !wanted.some((name) => file.startsWith(name))) continue
  const { benchmark }: { benchmark: Benchmark } = await import(`./${file}`)
  machine.measure()
  const isDisturbed = machine.watch()
  const standIn = new StandIn()
  await standIn.start()
  const profiles = mkdtempSync(join(tmpdir(), 'zorvi-phones-'))
  const phones: BrowserContext[] = []
  try {
    const newPhone = async (options = {}) => {
      // With a profile on disk: a private window would compile the app's code anew each time.
      const context = await chromium.launchPersistentContext(mkdtempSync(join(profiles, 'phone-')), {
        ...launchOptions,
        ...phone,
        baseURL: standIn.address,
        ...options,
      })
      phones.push(context)
      // Slowed, and on a busy machine
      context.setDefaultTimeout(180_000)
      // Functions that run in the page are compiled with this helper around them.
      await context.addInitScript('globalThis.__name = (named) => named')
      return context
    }
    const figures = await benchmark({ standIn, newPhone })
    const isTooBusy = isDisturbed()
    for (const figure of figures) print(figure, isTooBusy)
  } finally {
    await Promise.all(phones.map((phone) => phone.close()))
    await standIn.end()
    rmSync(profiles, { recursive: true, force: true })
  }
}

function print({ name, value, unit, limit }: Figure, isTooBusy: boolean): void {
  const amount = value.toFixed(unit === 'ms' ? 0 : unit === '×' ? 2 : 1)
  const excess = isTooBusy ? '  (the machine was too busy to judge)' : '  TOO MUCH'
  const verdict = limit === undefined ? '' : `  at most ${limit}${value > limit ? excess : ''}`
  console.log(`${name.padEnd(52)}${amount.padStart(8)} ${unit.padEnd(3)}${verdict}`)
}
