import type { Page } from '@playwright/test'
import type { Benchmark } from './Benchmark'
import { throttleCpuToPhone } from './hostCpu'
import { measureMedians } from './median'
import { servePage } from './servePage'

/**
 * Opening a long presentation compared to a short one. The back end sends all slides at once, and most of the
 * difference is the time to parse them before the first one is shown.
 */
export const benchmark: Benchmark = async ({ newContext }) => {
  // Needs a real server, because Playwright's mocked responses get slower with their size.
  const app = await servePage('slides', ({ url }, response) => {
    // The id of a deck consists of its number of slides and a counter. See `openDeck`.
    const length = Number(/(\d+)-\d+$/.exec(url!)?.[1])
    response.setHeader('Content-Type', 'application/json')
    response.end(
      JSON.stringify({ message: Array.from({ length }, (_, index) => ({ code: createSlide(index) })) }),
    )
  })
  const phone = await newContext({ serviceWorkers: 'block' })
  const page = await phone.newPage()
  try {
    await page.goto(app.url)
    await page.getByText('Ready').waitFor()
    await throttleCpuToPhone(page)
    await openDeck(page, 5)
    const [longTime, shortTime] = await measureMedians(11, async () => [
      await openDeck(page, 60),
      await openDeck(page, 5),
    ])
    await openDeck(page, 60, false)
    await page.waitForTimeout(2000)
    const loadedCount = await page.locator('iframe').count()
    return [
      { name: 'Time to the first of 60 slides', value: longTime, unit: 'ms' },
      { name: 'Ratio, 60 to 5 slides', value: longTime / shortTime, unit: '×', limit: 1.4 },
      { name: 'Slides kept in memory, of 60', value: loadedCount, unit: '×', limit: 12 },
    ]
  } finally {
    await phone.close()
    await app.close()
  }
}

let deckCount = 0

async function openDeck(page: Page, count: number, closeAfterwards = true): Promise<number> {
  const time = await page.evaluate(
    (id) => (window as unknown as { openDeck(id: string): Promise<number> }).openDeck(id),
    `${count}-${deckCount++}`,
  )
  if (closeAfterwards) {
    // Wait, so that loading the other slides doesn't slow down the next run.
    await page.waitForTimeout(1000)
    await page.evaluate(() => (window as unknown as { closeDeck(): void }).closeDeck())
    await page.locator('iframe').first().waitFor({ state: 'detached' })
    await page.waitForTimeout(300)
  }
  return time
}

/** About as large as a typical slide. */
const createSlide = (index: number) => `<!DOCTYPE html><html><head><style>
body{margin:0;width:1280px;height:720px;background:hsl(${index * 37} 40% 30%);color:#fff;font:24px system-ui}
.card{display:inline-block;width:108px;height:40px;margin:4px;border-radius:8px;font-size:9px;background:#ffffff22}
</style></head><body><h1>Slide ${index + 1}</h1>${'<div class="card">One of many facts, with a <b>word</b> that stands out</div>'.repeat(120)}</body></html>`
