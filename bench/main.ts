// Measures delays that users notice: `npm run bench`, or `npm run bench opening` for the file opening.bench.ts.
import { mkdtempSync, readdirSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type BrowserContext, chromium } from '@playwright/test'
import { DemoBackend } from '../e2e/DemoBackend'
import config from '../playwright.config'
import { exitWithError } from '../scripts/prepare.mjs'
import type { Benchmark, Measurement } from './Benchmark'
import { hostCpu } from './hostCpu'

interface Row extends Measurement {
  isTooBusy: boolean
}

/**
 * Launch options are taken apart only so that the phone's options can override them below. A
 * persistent context takes both kinds in one flat object.
 */
const { launchOptions, ...phoneOptions } = config.use!
const requestedNames = process.argv.slice(2)
const files = readdirSync(import.meta.dirname).filter((file) => file.endsWith('.bench.ts'))
/**
 * A name matches by its beginning, so `open` selects `opening.bench.ts`. One unknown name stops
 * everything before the first benchmark starts.
 */
const unknownName = requestedNames.find((name) => !files.some((file) => file.startsWith(name)))
if (unknownName !== undefined) {
  const names = files.map((file) => file.replace('.bench.ts', ''))
  exitWithError(`No benchmark is called "${unknownName}". Choose from: ${names.join(', ')}.`)
}

for (const file of files) {
  const isRequested = requestedNames.length === 0 || requestedNames.some((name) => file.startsWith(name))
  if (!isRequested) continue
  const { benchmark }: { benchmark: Benchmark } = await import(`./${file}`)
  const firstRun = await runBenchmark(benchmark)
  // Try again when a limit was exceeded, because shared machines are slow now and then.
  const lastRun = firstRun.some(exceedsLimit) ? await runBenchmark(benchmark) : firstRun
  // Rows of both runs are paired by position, so a benchmark must return the same measurements in
  // the same order each time.
  for (const [index, row] of lastRun.entries()) console.log(formatRow(row, firstRun[index]!))
}

async function runBenchmark(benchmark: Benchmark): Promise<Row[]> {
  // Calibration comes first, because the watcher compares its times with `bestWorkMs`, and because
  // neither the watcher nor a browser should slow it down.
  hostCpu.calibrate()
  const stopWatching = hostCpu.watchLoad()
  const demoBackend = new DemoBackend()
  await demoBackend.start()
  const profileFolder = mkdtempSync(join(tmpdir(), 'zorvi-phones-'))
  const phones: BrowserContext[] = []
  try {
    const newContext = async (options = {}) => {
      // Needs a profile on disk, because incognito windows don't cache compiled code.
      const context = await chromium.launchPersistentContext(mkdtempSync(join(profileFolder, 'phone-')), {
        ...launchOptions,
        ...phoneOptions,
        baseURL: demoBackend.url,
        ...options,
      })
      phones.push(context)
      // Long enough for throttled pages on a busy machine.
      context.setDefaultTimeout(180_000)
      // tsx wraps functions in this helper, including those that run in the page.
      await context.addInitScript('globalThis.__name = (named) => named')
      return context
    }
    const measurements = await benchmark({ demoBackend, newContext })
    // Asked before the cleanup below, so that closing the browsers doesn't count as load. The
    // answer covers the whole run, so all its rows share it.
    const isTooBusy = stopWatching()
    return measurements.map((measurement) => ({ ...measurement, isTooBusy }))
  } finally {
    // The browsers must be closed before their profiles are deleted. This also covers phones that
    // a failed benchmark left open.
    await Promise.all(phones.map((phone) => phone.close()))
    await demoBackend.dispose()
    rmSync(profileFolder, { recursive: true, force: true })
  }
}

/**
 * Without a limit, nothing is too high. A value equal to its limit still passes.
 */
function exceedsLimit({ value, limit = Number.POSITIVE_INFINITY }: Measurement): boolean {
  return value > limit
}

function formatValue({ value, unit }: Measurement): string {
  return value.toFixed(unit === 'ms' ? 0 : unit === '×' ? 2 : 1)
}

/**
 * Warns only if both runs exceed the limit. With a limit of 50, 62 and then 48 gives no warning
 * but shows "(62 in the first run)", while 62 and then 55 gives the warning too.
 */
function formatRow(row: Row, first: Row): string {
  const exceedsInBothRuns = exceedsLimit(row) && exceedsLimit(first)
  const exceedsInAnyRun = exceedsLimit(row) || exceedsLimit(first)
  const warning = row.isTooBusy ? '  (too high, but the machine was busy)' : '  TOO HIGH'
  const notes = [
    row.limit === undefined ? '' : `  limit ${row.limit}`,
    exceedsInBothRuns ? warning : '',
    exceedsInAnyRun ? `  (${formatValue(first)} in the first run)` : '',
  ].join('')
  return `${row.name.padEnd(52)}${formatValue(row).padStart(8)} ${row.unit.padEnd(3)}${notes}`
}
