/*
 * Measures the longest task while a list of photos scrolls on a phone-like page. The page draws
 * one photo itself, which a small local server then returns for any path. Each of the three runs
 * loads the list from a new path, waits for the first image element and scrolls.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import type { Benchmark } from './Benchmark'
import { longestTaskOnPhone } from './longestTaskOnPhone'
import { measureMinimum } from './measureMinimum'
import { servePage } from './servePage'

/** Scrolling through a long list of photos. */
export const benchmark: Benchmark = async ({ newContext }) => {
  const app = await servePage('pictures')

  const phone = await newContext({ serviceWorkers: 'block' })
  const page = await phone.newPage()
  const photo = await generatePhoto(page)
  // The port makes this a different origin than the app, hence the CORS header. The path is
  // ignored, so `/0/5.jpg` and `/1/5.jpg` return the same bytes under different cache keys.
  const photos = createServer((_, response) => {
    response.writeHead(200, { 'Content-Type': 'image/jpeg', 'Access-Control-Allow-Origin': '*' }).end(photo)
  }).listen(0)
  try {
    const origin = `http://localhost:${(photos.address() as AddressInfo).port}`
    let run = 0
    const value = await measureMinimum(3, async () => {
      // New URLs in each run, so that no photo is cached.
      await page.goto(`${app.url}?pictures=${origin}/${run++}`)
      await page.locator('img').first().waitFor()
      return longestTaskOnPhone(page, () => scrollThrough(page))
    })
    return [{ name: 'Longest task while 200 photos scroll by', value, unit: 'ms', limit: 50 }]
  } finally {
    await phone.close()
    photos.close()
    await app.close()
  }
}

/** 1200 × 900 pixels, with enough details to make decoding slow. */
async function generatePhoto(page: Page): Promise<Buffer> {
  // `evaluate` can return just serializable values, so the picture leaves the page as a data URL,
  // and the part after the comma is decoded below.
  const url = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1200, height: 900 })
    const context = canvas.getContext('2d')!
    for (let spot = 0; spot < 4000; spot++) {
      context.fillStyle = `hsl(${spot % 360} 70% ${30 + (spot % 50)}%)`
      context.fillRect((spot * 97) % 1200, (spot * 61) % 900, 60, 40)
    }
    return canvas.toDataURL('image/jpeg', 0.9)
  })
  return Buffer.from(url.split(',')[1]!, 'base64')
}

async function scrollThrough(page: Page): Promise<void> {
  const browser = await page.context().newCDPSession(page)
  // A negative distance scrolls down. 40 swipes of 600 pixels make 24,000, sent one after another
  // because each `send` is awaited.
  for (let swipe = 0; swipe < 40; swipe++) {
    await browser.send('Input.synthesizeScrollGesture', { x: 200, y: 700, yDistance: -600, speed: 3000 })
  }
}
