/*
 * Checks the slide decks, PDFs, images and videos that the assistant produces in a chat.
 * `askAssistant` leads each test to the chat, and the wording of the question decides which result
 * arrives. Slides are read through two nested iframes by `slide`, and gestures are sent as touches
 * with coordinates on the phone's screen. Some tests replace the server's answers by their own
 * deck or PDF, which has to happen before the result is opened.
 */
import type { Locator, Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'
import { waitForOfflineCache } from './waitForOfflineCache'

/**
 * Returns the chat page as soon as the message has been sent, so callers have to wait for the
 * answer themselves.
 */
async function askAssistant(page: Page, question: string): Promise<Locator> {
  await signIn(page)
  await page.getByText('Lisbon in May').first().tap()
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  await chat.getByRole('button', { name: '@Zorvi' }).tap()
  // Types at the end of what the text box holds, whereas `fill` would replace it.
  await chat.getByRole('textbox').pressSequentially(question)
  await chat.getByRole('button', { name: 'Send' }).tap()
  return chat
}

/** The content of a slide, which is in a nested iframe. While it loads, there can be two, and the last is complete. */
const slide = (page: Locator, index: number) =>
  page.locator('iframe').nth(index).contentFrame().frameLocator('iframe').last().locator('body')

test('a slide deck can be read, zoomed, played and saved as a PDF', async ({ page }) => {
  const chat = await askAssistant(page, 'slides about night trains')
  await chat.getByText('Night trains', { exact: true }).last().tap()
  const deck = page.locator('[data-route="/ChatAiSlidesPptPage"]')
  await expect(slide(deck, 0)).toContainText('Night trains')

  const fingers = await touchGestures(page)
  const width = async () => (await deck.locator('iframe').first().boundingBox())!.width
  expect(await width()).toBe(380)
  // The fingers start 70 pixels apart and end 230 apart, a factor of about 3.3. From a width of
  // 380, that would give about 1250, so 900 leaves some tolerance.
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
  const secondSlide = player.locator('iframe').nth(1)
  await expect(secondSlide).toBeInViewport({ ratio: 0.9 })
  // The bounding box includes transformations, so a slide that is turned by 90 degrees counts as
  // higher than wide.
  const isLandscape = async () => {
    const { width, height } = (await secondSlide.boundingBox())!
    return width > height
  }
  expect(await isLandscape()).toBe(false)
  // In a browser tab, the page rotates with the phone.
  const { width: phoneWidth, height: phoneHeight } = page.viewportSize()!
  await page.setViewportSize({ width: phoneHeight, height: phoneWidth })
  await expect.poll(isLandscape).toBe(true)
  await expect(secondSlide).toBeInViewport({ ratio: 0.99 })
  await page.setViewportSize({ width: phoneWidth, height: phoneHeight })
  await page.goBack()

  await deck.getByLabel('Download').tap()
  // Listens before the tap that starts the download, so that a quick one isn't missed.
  const downloading = page.waitForEvent('download')
  await page.getByText('PDF', { exact: true }).tap()
  expect((await downloading).suggestedFilename()).toMatch(/^Night trains_\d+\.pdf$/)
  const pdf = page.locator('[data-route="/PdfPreviewWidget"]')
  await expect(pdf.locator('canvas').first()).toBeVisible()
  // The element after the canvas holds the page's text. The check shows that the text was
  // extracted, not just painted.
  await expect(pdf.locator('canvas + div').first()).not.toBeEmpty()
  await page.setViewportSize({ width: phoneHeight, height: phoneWidth })
  await expect.poll(async () => (await pdf.locator('canvas').first().boundingBox())!.width).toBe(phoneHeight)
})

test('renders a PDF that relies on the viewer’s character maps and fonts', async ({ page, context }) => {
  // A minimal document. The references, such as `4 0 R`, count on the order of this list. The font
  // is named but not embedded, and its encoding is a predefined character map, so the viewer has
  // to supply both.
  const pdfObjects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 400 400]/Contents 4 0 R/Resources<</Font<</F 5 0 R>>>>>>',
    '<</Length 52>>stream\nBT /F 40 Tf 40 300 Td <96E98D7397F18ED4> Tj ET        \nendstream',
    '<</Type/Font/Subtype/Type0/BaseFont/Ryumin-Light/Encoding/90ms-RKSJ-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/CIDSystemInfo<</Registry(Adobe)/Ordering(Japan1)/Supplement 2>>/FontDescriptor 7 0 R>>',
    '<</Type/FontDescriptor/FontName/Ryumin-Light/Flags 4>>',
  ]
  // Objects are numbered from 1, so the catalog becomes `1 0 obj`, which the trailer names as the
  // root. Its size of 8 is the seven objects plus the reserved number 0.
  const objects = pdfObjects.map((object, index) => `${index + 1} 0 obj\n${object}\nendobj`)
  const body = `%PDF-1.5\n${objects.join('\n')}\ntrailer<</Root 1 0 R/Size 8>>`
  await context.route('**/decks/*.pdf', (route) => route.fulfill({ body }))
  // The code for PDFs fails to load at first.
  await context.route('**/pdf.worker*', (route) => route.abort())
  const chat = await askAssistant(page, 'slides about owls')
  await chat.getByText('Owls', { exact: true }).last().tap()
  await page.getByLabel('Download').tap()
  await page.getByText('PDF', { exact: true }).tap()
  const retry = page.getByRole('button', { name: 'Retry' })
  await retry.waitFor()
  // Until here, the worker couldn't load, which is why the retry button appeared. The next attempt
  // gets the real file.
  await context.unroute('**/pdf.worker*')
  await retry.tap()
  // Without the character map, the codes in the document couldn't be turned into these four
  // characters.
  await expect(page.locator('canvas + div').first()).toHaveText('夜行列車')
})

test.describe('with a custom deck', () => {
  test('slides can run scripts, but can’t access the app or navigate away from it', async ({
    page,
    context,
    baseURL,
  }) => {
    // Each entry is an access that the iframe's sandbox should refuse with an exception. The key
    // is the name that the slide reports if the access succeeds.
    const attempts = {
      storage: 'localStorage.length',
      app: 'parent.parent.document.title',
      frame: 'parent.document.title',
      navigation: 'top.location.href = "https://elsewhere.test/"',
      database: 'indexedDB.open("x")',
    }
    // Each attempt has its own `try`, so a refused one doesn't prevent the next. A name is
    // recorded only after its code ran without an exception.
    const tries = Object.entries(attempts)
      .map(([name, code]) => `try { ${code}; reached.push("${name}") } catch {}`)
      .join('\n')
    // Awkward but valid markup: a comment before the doctype, an unusual closing tag and an
    // unclosed comment. This template turns the four backslashes into two and keeps the second
    // placeholder as text. The slide's own template then shows one backslash and evaluates 1 + 1,
    // giving `a\b 2`. `CSS1Compat` shows that the doctype took effect. The body is 900 pixels high
    // at a width of 1280, so on the phone, the slide is 900 × 380 / 1280 ≈ 267 pixels high.
    const code = `<!-- one --><!DOCTYPE html><body style="margin:0;height:900px"><p id="p"></p><a href="https://example.com/" style="position:absolute;inset:300px 0 0">more</a>
    <script>const reached = []\n${tries}\np.textContent = \`a\\\\b $\{1 + 1} \` + document.compatMode + ' reached:' + reached
    document.links[0].click()
    for (const wait of [0, 300]) setTimeout(() => {
      document.links[0].focus()
      parent.postMessage({ link: "${baseURL}/" }, '*')
      if (wait) p.append(' done')
    }, wait)</SCRIPT >
    <p>after</p><!-- <script> never closed`
    // On a separate slide, because the app may reload the slide after each attempt. With a delay, because an immediate
    // navigation wouldn't add a history entry.
    const leaving = `<script>onload = () => setTimeout(() => { location.href = 'https://elsewhere.test/' }, 500)</script>`
    // The second slide has no code at all, which the deck has to cope with as well.
    await context.route('**/api/ppt/ppt_list/*', (route) =>
      route.fulfill({ json: { message: [{ code }, {}, { code: leaving }] } }),
    )
    await context.route('https://example.com/', (route) => route.fulfill({ body: 'theirs' }))
    const chat = await askAssistant(page, 'slides about owls')
    await chat.getByText('Owls', { exact: true }).last().tap()

    const deck = page.locator('[data-route="/ChatAiSlidesPptPage"]')
    await expect(slide(deck, 0)).toContainText('a\\b 2 CSS1Compat reached:')
    await expect(slide(deck, 0)).toContainText('after')
    // Nothing between the colon and `done` means that no attempt succeeded. `done` is added after
    // 300 ms, in the second round of the script, so the slide has finished by then.
    await expect(slide(deck, 0).locator('#p')).toHaveText(/reached: done$/)
    // The slide is scaled to the phone's width, and as high as its content.
    await expect
      .poll(async () => (await deck.locator('iframe').first().boundingBox())!.height)
      .toBeCloseTo((900 * 380) / 1280, 0)

    // The slide's script has clicked the link, focused it and posted a message by now. None of
    // that is an action of the user, so no page may have opened.
    expect(context.pages()).toHaveLength(1)
    await expect(deck).toBeVisible()
    const link = slide(deck, 0).getByRole('link')
    // The Tab key is a real key press by the user before Enter follows the link.
    const followByKeyboard = () => page.keyboard.press('Tab').then(() => link.press('Enter'))
    // The link covers the slide from 300 pixels down to its end, which on the phone is from about
    // 89 to 267 pixels below the slide's top. Touch and keyboard must both open it in a new page.
    for (const follow of [() => page.touchscreen.tap(200, 300), followByKeyboard]) {
      const newPage = context.waitForEvent('page')
      await follow()
      expect((await newPage).url()).toBe('https://example.com/')
    }
    // Enough time for the last slide to try to navigate away.
    await page.waitForTimeout(1000)
    await expect(deck).toBeVisible()
    // One step back has to leave the deck. If a slide had navigated, the step would be spent on
    // the slide's history entry.
    await page.goBack()
    await expect(deck).toHaveCount(0)
  })
})

/** Runs in the page. Counts the slide decks stored on the device. */
async function countDecks(): Promise<number> {
  // Declared inside, because `evaluate` sends only the source of the function to the page, where
  // nothing else of this module exists.
  const resultOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => {
      request.onsuccess = () => resolve(request.result)
    })
  const names = (await indexedDB.databases()).map(({ name = '' }) => name)
  // Finds the database by the beginning of its name. Without a version number, `open` uses the
  // existing version and changes nothing.
  const database = await resultOf(indexedDB.open(names.find((name) => name.startsWith('ZorviDB'))!))
  const count = await resultOf(database.transaction('PPTPageData').objectStore('PPTPageData').count())
  // An open connection could block the app from upgrading or deleting the database, and the
  // function is called repeatedly.
  database.close()
  return count
}

test.describe('with the service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('a slide deck that was opened before can be read offline', async ({ page, context, demoBackend }) => {
    const chat = await askAssistant(page, 'slides about bread')
    const card = chat.getByText('Bread', { exact: true }).last()
    await card.tap()
    const deck = page.locator('[data-route="/ChatAiSlidesPptPage"]')
    await expect(slide(deck, 0)).toContainText('Bread')
    await page.goBack()
    await expect(deck).toHaveCount(0)
    // The deck is stored after it has been shown, and the page that displays slides is cached after the app.
    await waitForOfflineCache(page)
    const isSlidePageCached = async () => Boolean(await caches.match('/foreign.html', { ignoreSearch: true }))
    await expect.poll(() => page.evaluate(isSlidePageCached)).toBe(true)
    await expect.poll(() => page.evaluate(countDecks)).toBe(1)
    // Empties the browser's HTTP cache, so that the deck can only come from the database and the
    // service worker's cache.
    await (await context.newCDPSession(page)).send('Network.clearBrowserCache')
    await demoBackend.stop()
    await card.tap()
    await expect(slide(deck, 0)).toContainText('Bread')

    // The images load when the back end is available again.
    const imageWidth = () =>
      slide(deck, 0)
        .locator('img')
        .evaluate((image: HTMLImageElement) => image.naturalWidth)
    // The width is 0 while an image hasn't loaded. The text of the slide is shown regardless.
    expect(await imageWidth()).toBe(0)
    await demoBackend.start()
    // The slide isn't reopened, so its images must be requested again by themselves.
    await expect.poll(imageWidth, { timeout: 60_000 }).toBeGreaterThan(0)
  })
})

test('the media viewer swipes between items, zooms and saves them, and closes with a swipe down', async ({
  page,
}) => {
  const chat = await askAssistant(page, 'draw a lighthouse')
  await chat.getByRole('button', { name: 'A lighthouse' }).waitFor()
  await chat.getByRole('button', { name: '@Zorvi' }).tap()
  await chat.getByRole('textbox').pressSequentially('video of a sunrise')
  await chat.getByRole('button', { name: 'Send' }).tap()
  await chat.getByRole('button', { name: 'A sunrise' }).tap()
  const viewer = page.locator('[data-route="/MediaPreviewDialog"]')
  await expect(viewer.getByText('2/2')).toBeVisible()
  // An advancing time shows that the video plays without a tap on it.
  await expect
    .poll(() => viewer.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0)
  // The current item stays visible when the phone is rotated.
  const { width: phoneWidth, height: phoneHeight } = page.viewportSize()!
  await page.setViewportSize({ width: phoneHeight, height: phoneWidth })
  await expect(viewer.locator('video')).toBeInViewport({ ratio: 0.99 })
  await page.setViewportSize({ width: phoneWidth, height: phoneHeight })

  const fingers = await touchGestures(page)
  // Swiping 250 pixels to the right leads back from item 2 to item 1. The video must then be gone
  // from the viewer.
  await fingers.move([
    [80, 400],
    [330, 400],
  ])
  await expect(viewer.getByText('1/2')).toBeVisible()
  await expect(viewer.locator('video')).toHaveCount(0)
  // Picks the image of the current item, as the neighbours are hidden from assistive technology.
  const image = viewer.locator('[aria-hidden=false] img').first()
  const width = async () => (await image.boundingBox())!.width
  // The distance between the fingers grows from 40 to 200 pixels, a factor of 5. The image starts
  // at 412, so 1000 is exceeded even if the zoom falls well short of that.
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
  // Waits from the start, because the toast disappears after a few seconds.
  const toast = page.getByText('Saved').waitFor()
  await viewer.getByLabel('Download').first().tap()
  expect((await downloading).suggestedFilename()).toMatch(/^\d{4}-\d\d-\d\dT\d{6}_\d{13}\.(webp|jpeg)$/)
  await toast
  // Waits until the toast is gone, so that it can't lie under the following gestures.
  await expect(page.getByText('Saved')).toHaveCount(0)

  // The double tap undoes the zoom: the image is as wide as the phone again, within half a pixel.
  await fingers.doubleTap([200, 420])
  await expect.poll(width).toBeCloseTo(412, 0)
  // Moves 300 pixels down but also 20 sideways, because a finger rarely moves exactly straight. It
  // must count as closing, not as changing the item.
  await fingers.move([
    [200, 400],
    [220, 700],
  ])
  await expect(viewer).toHaveCount(0)
})
