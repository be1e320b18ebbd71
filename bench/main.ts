// Measures what people feel and prints it as a table: `npm run bench`, or `npm run bench opening` for one file.
import { readdirSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { StandIn } from '../e2e/StandIn'
import config from '../playwright.config'
import type { Benchmark, Figure } from './Benchmark'

const { launchOptions, ...phone } = config.use!
const wanted = process.argv.slice(2)
const files = readdirSync(import.meta.dirname).filter((file) => file.endsWith('.bench.ts'))

for (const file of files) {
  if (wanted.length && !wanted.some((name) => file.startsWith(name))) continue
  const { benchmark }: { benchmark: Benchmark } = await import(`./${file}`)
  const standIn = new StandIn()
  await standIn.start()
  const browser = await chromium.launch(launchOptions)
  try {
    const newPhone = (options = {}) => browser.newContext({ ...phone, baseURL: standIn.address, ...options })
    for (const figure of await benchmark({ standIn, newPhone })) print(figure)
  } finally {
    await browser.close()
    await standIn.end()
  }
}

function print({ name, value, unit, limit }: Figure): void {
  const amount = unit === 'ms' ? value.toFixed(0) : value.toFixed(1)
  const verdict = limit === undefined ? '' : `  at most ${limit}${value > limit ? '  TOO MUCH' : ''}`
  console.log(`${name.padEnd(52)}${amount.padStart(8)} ${unit.padEnd(3)}${verdict}`)
}
