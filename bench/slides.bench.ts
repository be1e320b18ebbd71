import type { Page } from '@playwright/test'
import type { Benchmark } from './Benchmark'
import { throttleToPhone } from './machine'
import { medians } from './median'
import { servePage } from './servePage'

/**
 * A long deck against a short one, neither opened before, at a phone’s pace. The back end hands over all slides at once,
 * which have to be read before the first one shows: that is most of what the long one may take longer.
 */
export const benchmark: Benchmark = async ({ newContext }) => {
  // From a server: an answer that is slipped to the browser takes the longer, the larger it is.
  const app = await servePage('slides', ({ url }, reply) => {
    const length = Number(/(\d+)-\d+$/.exec(url!)?.[1])
    reply.setHeader('Content-Type', 'application/json')
    reply.end(JSON.stringify({ message: Array.from({ length }, (_, index) => ({ code: slide(index) })) }))
  })
  const phone = await newContext({ serviceWorkers: 'block' })
  const page = await phone.newPage()
  try {
    await page.goto(app.url)
    await page.getByText('Ready').waitFor()
    await throttleToPhone(page)
    await open(page, 5)
    const [long, short] = await medians(11, async () => [await open(page, 60), await open(page, 5)])
    await open(page, 60, false)
    await page.waitForTimeout(2000)
    const alive = await page.locator('iframe').count()
    return [
      { name: 'First slide of a deck of 60', value: long, unit: 'ms' },
      { name: 'The same, compared with a deck of 5', value: long / short, unit: '×', limit: 1.4 },
      { name: 'Slides of 60 that take memory', value: alive, unit: '×', limit: 12 },
    ]
  } finally {
    await phone.close()
    await app.close()
  }
}

let opened = 0

async function open(page: Page, count: number, closes = true): Promise<number> {
  const time = await page.evaluate(
    (id) => (window as unknown as { openDeck(id: string): Promise<number> }).openDeck(id),
    `${count}-${opened++}`,
  )
  if (closes) {
    // As long as a look takes: what the phone does behind the first slide belongs to this deck.
    await page.waitForTimeout(1000)
    await page.evaluate(() => (window as unknown as { closeDeck(): void }).closeDeck())
    await page.locator('iframe').first().waitFor({ state: 'detached' })
    await page.waitForTimeout(300)
  }
  return time
}

/** About as much as a designed page holds. */
const slide = (index: number) => `<!DOCTYPE html><html><head><style>
body{margin:0;width:1280px;height:720px;background:hsl(${index * 37} 40% 30%);color:#fff;font:24px system-ui}
.card{display:inline-block;width:108px;height:40px;margin:4px;border-radius:8px;font-size:9px;background:#ffffff22}
</style></head><body><h1>Slide ${index + 1}</h1>${'<div class="card">One of many facts, with a <b>word</b> that stands out</div>'.repeat(120)}</body></html>`
