import type { Locator, Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'
import { waitForOfflineCache } from './waitForOfflineCache'

async function askAssistant(page: Page, question: string): Promise<Locator> {
  await signIn(page)
  await page.getByText('Lisbon in May').first().tap()
  const talk = page.locator('[data-route="/GroupChatMessagePage"]')
  await talk.getByRole('button', { name: '@Zorvi' }).tap()
  await talk.getByRole('textbox').pressSequentially(question)
  await talk.getByRole('button', { name: 'Send' }).tap()
  return talk
}

/** What stands on a slide: it lies in a frame within a frame. For a moment there is a second, more complete one. */
const slide = (page: Locator, index: number) =>
  page.locator('iframe').nth(index).contentFrame().frameLocator('iframe').last().locator('body')

test('a deck is read, enlarged, played and saved as a PDF', async ({ page }) => {
  const talk = await askAssistant(page, 'slides about night trains')
  await talk.getByText('Night trains', { exact: true }).last().tap()
  const deck = page.locator('[data-route="/ChatAiSlidesPptPage"]')
  await expect(slide(deck, 0)).toContainText('Night trains')

  const fingers = await touchGestures(page)
  const width = async () => (await deck.locator('iframe').first().boundingBox())!.width
  expect(await width()).toBe(380)
  await fingers.move(
    [
      [160, 300],
      [80, 300],
    ],
    [
      [230, 300],
      [310, 300],
    ],
  )
  await expect.poll(width).toBeGreaterThan(900)

  await deck.getByText('Play Slides').tap()
  const player = page.locator('[data-route="/ChatAiSlidesLandscapePptPage"]')
  await expect(slide(player, 0)).toContainText('Night trains')
  await fingers.move([
    [200, 750],
    [200, 150],
  ])
  const second = player.locator('iframe').nth(1)
  await expect(second).toBeInViewport({ ratio: 0.9 })
  const isUpright = async () => {
    const { width, height } = (await second.boundingBox())!
    return width > height
  }
  expect(await isUpright()).toBe(false)
  // A browser's tab turns with the phone.
  const { width: across, height: down } = page.viewportSize()!
  await page.setViewportSize({ width: down, height: across })
  await expect.poll(isUpright).toBe(true)
  await expect(second).toBeInViewport({ ratio: 0.99 })
  await page.setViewportSize({ width: across, height: down })
  await page.goBack()

  await deck.getByLabel('Download').tap()
  const downloading = page.waitForEvent('download')
  await page.getByText('PDF', { exact: true }).tap()
  expect((await downloading).suggestedFilename()).toMatch(/^Night trains_\d+\.pdf$/)
  const pdf = page.locator('[data-route="/PdfPreviewWidget"]')
  await expect(pdf.locator('canvas').first()).toBeVisible()
  await expect(pdf.locator('canvas + div').first()).not.toBeEmpty()
  await page.setViewportSize({ width: down, height: across })
  await expect.poll(async () => (await pdf.locator('canvas').first().boundingBox())!.width).toBe(down)
})

test('a PDF can be read whose writing it leaves to its readers to know', async ({ page, context }) => {
  const japanese = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 400 400]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>',
    '<</Length 52>>stream\nBT /F 40 Tf 40 300 Td <96E98D7397F18ED4> Tj ET        \nendstream',
    '<</Type/Font/Subtype/Type0/BaseFont/Ryumin-Light/Encoding/90ms-RKSJ-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/CIDSystemInfo<</Registry(Adobe)/Ordering(Japan1)/Supplement 2>>/FontDescriptor 7 0 R>>',
    '<</Type/FontDescriptor/FontName/Ryumin-Light/Flags 4>>',
  ]
  const objects = japanese.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj`)
  const body = `%PDF-1.5\n${objects.join('\n')}\ntrailer<</Root 1 0 R/Size 8>>`
  await context.route('**/decks/*.pdf', (route) => route.fulfill({ body }))
  // The line breaks while the first one opens.
  await context.route('**/pdf.worker*', (route) => route.abort())
  const talk = await askAssistant(page, 'slides about owls')
  await talk.getByText('Owls', { exact: true }).last().tap()
  await page.getByLabel('Download').tap()
  await page.getByText('PDF', { exact: true }).tap()
  const retry = page.getByRole('button', { name: 'Retry' })
  await retry.waitFor()
  await context.unroute('**/pdf.worker*')
  await retry.tap()
  await expect(page.locator('canvas + div').first()).toHaveText('夜行列車')
})

test.describe('with a deck of its own', () => {
  test('a slide runs its scripts, whatever it holds, and reaches nothing of the app', async ({
    page,
    context,
    baseURL,
  }) => {
    const attempts = {
      storage: 'localStorage.length',
      app: 'parent.parent.document.title',
      room: 'parent.document.title',
      pages: 'top.location.href = "https://elsewhere.test/"',
      database: 'indexedDB.open("x")',
    }
    const tries = Object.entries(attempts)
      .map(([name, code]) => `try { ${code}; reached.push("${name}") } catch {}`)
      .join('\n')
    const code = `<!-- one --><!DOCTYPE html><body style="margin:0;height:900px"><p id="p"></p><a href="https://example.com/" style="position:absolute;inset:300px 0 0">more</a>
    <script>const reached = []\n${tries}\np.textContent = \`a\\\\b $\{1 + 1} \` + document.compatMode + ' reached:' + reached
    document.links[0].click()
    for (const wait of [0, 300]) setTimeout(() => {
      document.links[0].focus()
      parent.postMessage({ link: "${baseURL}/" }, '*')
      if (wait) p.append(' done')
    }, wait)</SCRIPT >
    <p>after</p><!-- <script> never closed`
    // On a slide of its own: that may begin anew each time. At once it would take no step of the phone's back button.
    const leaving = `<script>onload = () => setTimeout(() => { location.href = 'https://elsewhere.test/' }, 500)</script>`
    await context.route('**/api/ppt/ppt_list/*', (route) =>
      route.fulfill({ json: { message: [{ code }, {}, { code: leaving }] } }),
    )
    await context.route('https://example.com/', (route) => route.fulfill({ body: 'theirs' }))
    const talk = await askAssistant(page, 'slides about owls')
    await talk.getByText('Owls', { exact: true }).last().tap()

    const deck = page.locator('[data-route="/ChatAiSlidesPptPage"]')
    await expect(slide(deck, 0)).toContainText('a\\b 2 CSS1Compat reached:')
    await expect(slide(deck, 0)).toContainText('after')
    await expect(slide(deck, 0).locator('#p')).toHaveText(/reached: done$/)
    // As high as its content, at the width of the phone.
    await expect
      .poll(async () => (await deck.locator('iframe').first().boundingBox())!.height)
      .toBeCloseTo((900 * 380) / 1280, 0)

    expect(context.pages()).toHaveLength(1)
    await expect(deck).toBeVisible()
    const link = slide(deck, 0).getByRole('link')
    const pressKeys = () => page.keyboard.press('Tab').then(() => link.press('Enter'))
    for (const follow of [() => page.touchscreen.tap(200, 300), pressKeys]) {
      const opening = context.waitForEvent('page')
      await follow()
      expect((await opening).url()).toBe('https://example.com/')
    }
    // By then, the last slide has tried to lead elsewhere.
    await page.waitForTimeout(1000)
    await expect(deck).toBeVisible()
    await page.goBack()
    await expect(deck).toHaveCount(0)
  })
})

/** Runs in the page: how many the phone has. */
async function countDecks(): Promise<number> {
  const answerTo = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => {
      request.onsuccess = () => resolve(request.result)
    })
  const names = (await indexedDB.databases()).map(({ name = '' }) => name)
  const database = await answerTo(indexedDB.open(names.find((name) => name.startsWith('ZorviDB'))!))
  const count = await answerTo(database.transaction('PPTPageData').objectStore('PPTPageData').count())
  database.close()
  return count
}

test.describe('with the service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('a deck that was read once can be read without a network', async ({ page, context, demoBackend }) => {
    const talk = await askAssistant(page, 'slides about bread')
    const card = talk.getByText('Bread', { exact: true }).last()
    await card.tap()
    const deck = page.locator('[data-route="/ChatAiSlidesPptPage"]')
    await expect(slide(deck, 0)).toContainText('Bread')
    await page.goBack()
    await expect(deck).toHaveCount(0)
    // The phone keeps it after it has shown it, and the page that shows slides after the app.
    await waitForOfflineCache(page)
    const hasPageOfSlides = async () => Boolean(await caches.match('/foreign.html', { ignoreSearch: true }))
    await expect.poll(() => page.evaluate(hasPageOfSlides)).toBe(true)
    await expect.poll(() => page.evaluate(countDecks)).toBe(1)
    await (await context.newCDPSession(page)).send('Network.clearBrowserCache')
    await demoBackend.stop()
    await card.tap()
    await expect(slide(deck, 0)).toContainText('Bread')

    // Its pictures come with the network.
    const sizeOfPicture = () =>
      slide(deck, 0)
        .locator('img')
        .evaluate((image: HTMLImageElement) => image.naturalWidth)
    expect(await sizeOfPicture()).toBe(0)
    await demoBackend.start()
    await expect.poll(sizeOfPicture, { timeout: 60_000 }).toBeGreaterThan(0)
  })
})

test('a picture is turned to, enlarged, saved and drawn away', async ({ page }) => {
  const talk = await askAssistant(page, 'draw a lighthouse')
  await talk.getByRole('button', { name: 'A lighthouse' }).waitFor()
  await talk.getByRole('button', { name: '@Zorvi' }).tap()
  await talk.getByRole('textbox').pressSequentially('video of a sunrise')
  await talk.getByRole('button', { name: 'Send' }).tap()
  await talk.getByRole('button', { name: 'A sunrise' }).tap()
  const viewer = page.locator('[data-route="/MediaPreviewDialog"]')
  await expect(viewer.getByText('2/2')).toBeVisible()
  await expect
    .poll(() => viewer.locator('video').evaluate((film: HTMLVideoElement) => film.currentTime))
    .toBeGreaterThan(0)
  // What is in sight stays so when the phone is turned.
  const { width: across, height: down } = page.viewportSize()!
  await page.setViewportSize({ width: down, height: across })
  await expect(viewer.locator('video')).toBeInViewport({ ratio: 0.99 })
  await page.setViewportSize({ width: across, height: down })

  const fingers = await touchGestures(page)
  await fingers.move([
    [80, 400],
    [330, 400],
  ])
  await expect(viewer.getByText('1/2')).toBeVisible()
  await expect(viewer.locator('video')).toHaveCount(0)
  const picture = viewer.locator('[aria-hidden=false] img').first()
  const width = async () => (await picture.boundingBox())!.width
  await fingers.move(
    [
      [180, 420],
      [100, 420],
    ],
    [
      [220, 420],
      [300, 420],
    ],
  )
  await expect.poll(width).toBeGreaterThan(1000)

  const downloading = page.waitForEvent('download')
  // It shows for some seconds only.
  const saysSo = page.getByText('Saved').waitFor()
  await viewer.getByLabel('Download').first().tap()
  expect((await downloading).suggestedFilename()).toMatch(/^\d{4}-\d\d-\d\dT\d{6}_\d{13}\.(webp|jpeg)$/)
  await saysSo
  await expect(page.getByText('Saved')).toHaveCount(0)

  await fingers.doubleTap([200, 420])
  await expect.poll(width).toBeCloseTo(412, 0)
  await fingers.move([
    [200, 400],
    [220, 700],
  ])
  await expect(viewer).toHaveCount(0)
})
