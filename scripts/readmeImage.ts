// Renders the image of the app in README.md: npx tsx scripts/readmeImage.ts
import { fileURLToPath } from 'node:url'
import { chromium, type Page } from '@playwright/test'
import { DemoBackend } from '../e2e/DemoBackend'
import { signIn } from '../e2e/signIn'
import config from '../playwright.config'
import { buildApp } from './prepare.mjs'

/**
 * The path is resolved against this script, so the image lands in the same place whatever folder
 * the command runs in.
 */
const imageFile = fileURLToPath(new URL('../docs/app.jpg', import.meta.url))
/**
 * Launch options go to the browser once. The remaining settings are spread into a new context for
 * each screen.
 */
const { launchOptions, ...phone } = config.use!

/**
 * Asks the assistant for a report and waits until "helped Ana" appears, so the screenshot shows
 * the chat with an answer in it. `tap()` needs a context with touch enabled, which has to come
 * from the `phone` settings.
 */
async function openChat(page: Page) {
  await page.getByText('Sunday Supper').first().tap()
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  await chat.getByRole('textbox').fill('@Zorvi write a report about sourdough bread')
  await chat.getByLabel('Send').tap()
  await chat.getByText('helped Ana').waitFor()
}

async function openGame(page: Page) {
  await page.getByText('Lisbon in May').first().tap()
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  await chat.getByRole('button', { name: 'Add' }).tap()
  await chat.getByRole('button', { name: 'Plots' }).tap()
  const catalog = page.locator('[data-route="/GameCenter"]')
  await catalog.getByRole('button', { name: 'The Light at Grey Point' }).tap()
  await page.getByText('Take the storm lantern').last().waitFor()
}

// A failed build leaves the previous `dist.local` in place, so going on could show an outdated
// app.
if (!(await buildApp())) throw new Error('The app could not be built')
const demoBackend = new DemoBackend()
await demoBackend.startFresh()
const browser = await chromium.launch(launchOptions)

const screenshots: string[] = []
// The order here is the order from left to right in the collage. The empty function keeps the page
// that `signIn` ends on. Each screen gets its own context, so nothing in browser storage carries
// over.
for (const openScreen of [async () => {}, openChat, openGame]) {
  const context = await browser.newContext({ ...phone, baseURL: demoBackend.url, serviceWorkers: 'block' })
  // The teen mode dialog would cover the home page.
  await context.addInitScript(
    "if (origin !== 'null') localStorage.setItem('zorvi.isShowTeenModeGuide', 'true')",
  )
  const page = await context.newPage()
  await signIn(page)
  await openScreen(page)
  // Avatars load, images fade in, and messages scroll into place.
  await page.waitForTimeout(10_000)
  screenshots.push((await page.screenshot()).toString('base64'))
  await context.close()
}

/**
 * With the scale factor of 2, the 1000 × 680 viewport gives an image of 2000 × 1360 pixels.
 */
const collage = await browser.newPage({ viewport: { width: 1000, height: 680 }, deviceScaleFactor: 2 })
await collage.setContent(`
  <body style="margin: 0; height: 100vh; display: flex; justify-content: center; align-items: center; gap: 44px;
    background: linear-gradient(135deg, #e4e2ff, #d8f3ff)">
  ${screenshots
    .map(
      (screenshot) =>
        `<img style="height: 600px; border: 6px solid #01071a; border-radius: 32px; box-shadow: 0 12px 32px #01071a4d"
          src="data:image/png;base64,${screenshot}">`,
    )
    .join('')}`)
await collage.screenshot({ path: imageFile, type: 'jpeg', quality: 82 })
await browser.close()
await demoBackend.dispose()
