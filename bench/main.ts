// Measures what people feel and prints it as a table: `npm run bench`, or `npm run bench opening` for one file.
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium } from '@playwright/test'
import { DemoBackend } from '../e2e/DemoBackend'
import config from '../playwright.config'
import { exitWithError } from '../scripts/prepare.mjs'
import type { Benchmark, Measurement } from './Benchmark'
import { machine } from './machine'

interface Row extends Measurement {
  isTooBusy: boolean
}

const { launchOptions, ...phone } = config.use!
const requestedNames = process.argv.slice(2)
const files = readdirSync(import.meta.dirname).filter((file) => file.endsWith('.bench.ts'))
const unknown = requestedNames.find((name) => !files.some((file) => file.startsWith(name)))
if (unknown !== undefined) {
  const names = files.map((file) => file.replace('.bench.ts', ''))
  exitWithError(`No benchmark is called "${unknown}". There are: ${names.join(', ')}.`)
}

for (const file of files) {
  if (requestedNames.length && !requestedNames.some((name) => file.startsWith(name))) continue
  const { benchmark }: { benchmark: Benchmark } = await import(`./${file}`)
  const first = await runBenchmark(benchmark)
  // What the app does too slowly, it does so twice; a machine that others share is slow now and then.
  const last = first.some(exceedsLimit) ? await runBenchmark(benchmark) : first
  for (const [at, row] of last.entries()) console.log(formatRow(row, first[at]!))
}

async function runBenchmark(benchmark: Benchmark): Promise<Row[]> {
  machine.calibrate()
  const isDisturbed = machine.watchLoad()
  const demoBackend = new DemoBackend()
  await demoBackend.start()
  const profiles = mkdtempSync(join(tmpdir(), 'zorvi-phones-'))
  const phones: BrowserContext[] = []
  try {
    const newContext = async (options = {}) => {
      // With a profile on disk: a private window would compile the app's code anew each time.
      const context = await chromium.launchPersistentContext(mkdtempSync(join(profiles, 'phone-')), {
        ...launchOptions,
        ...phone,
        baseURL: demoBackend.url,
        ...options,
      })
      phones.push(context)
      // Slowed, and on a busy machine
      context.setDefaultTimeout(180_000)
      // Functions that run in the page are compiled with this helper around them.
      await context.addInitScript('globalThis.__name = (named) => named')
      return context
    }
    const figures = await benchmark({ demoBackend, newContext })
    const isTooBusy = isDisturbed()
    return figures.map((figure) => ({ ...figure, isTooBusy }))
  } finally {
    await Promise.all(phones.map((phone) => phone.close()))
    await demoBackend.dispose()
    rmSync(profiles, { recursive: true, force: true })
  }
}

function exceedsLimit({ value, limit = Number.POSITIVE_INFINITY }: Measurement): boolean {
  return value > limit
}

function formatValue({ value, unit }: Measurement): string {
  return value.toFixed(unit === 'ms' ? 0 : unit === '×' ? 2 : 1)
}

function formatRow(row: Row, first: Row): string {
  const excess = row.isTooBusy ? '  (the machine was too busy to judge)' : '  TOO MUCH'
  const verdict = [
    row.limit === undefined ? '' : `  at most ${row.limit}`,
    exceedsLimit(row) && exceedsLimit(first) ? excess : '',
    exceedsLimit(row) || exceedsLimit(first) ? `  (${formatValue(first)} at first)` : '',
  ].join('')
  return `${row.name.padEnd(52)}${formatValue(row).padStart(8)} ${row.unit.padEnd(3)}${verdict}`
}
