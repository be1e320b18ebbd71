/*
 * Tests how the app handles pictures, sound, video, embedded pages and downloads, mostly in the
 * component gallery at `/kit`, where each section offers buttons for one feature. The tests that
 * upload sign in first. Events such as file choosers, new tabs and downloads are awaited from
 * before the tap that causes them. The cache test starts its own small web server, so that it can
 * count which images are really requested. Reloads stand in for restarts of the app.
 */
import { readFileSync } from 'node:fs'
import { createServer as createHost } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

const image = readFileSync(join(import.meta.dirname, 'pictures/wide.png'))

/**
 * Lets callbacks that run in the page use the global with its type. The declaration creates
 * nothing by itself.
 */
declare global {
  /** Exposed by the component gallery. */
  var fileCache: Record<'url' | 'isCached' | 'invalidate', (url: string) => Promise<unknown>>
}

/**
 * Yields one mebibyte at a time, and only on demand, so the response has no end but doesn't fill
 * the memory at once.
 */
function* endlessStream() {
  while (true) yield Buffer.alloc(1024 * 1024)
}

async function openKitSection(page: Page, section: string) {
  // Section names contain spaces: "Photos and files" becomes "Photos%20and%20files".
  await page.goto(`/kit#${encodeURIComponent(section)}`)
  await page.getByRole('heading', { name: section }).waitFor()
}

/** Reloads once the picked photos have been stored. Otherwise, the app might not offer all of them again. */
async function reloadOnceStored(page: Page) {
  const photos = page.getByLabel('Preview')
  await expect(async () => {
    // Each attempt starts with a closed picker, so that leftovers from the last one are not
    // counted.
    await expect(photos).toHaveCount(0)
    await page.getByText('Fill three places').tap()
    // Each photo is then listed twice: under recently used images, and under those picked since the start.
    await expect(photos)
      .toHaveCount(6, { timeout: 2000 })
      .finally(() => page.goBack())
  }).toPass()
  await page.reload()
}

test('photos can be picked, uploaded and displayed, and are offered first the next time', async ({
  page,
}) => {
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('Fill three places').tap()
  const fileChooser = page.waitForEvent('filechooser')
  await page.getByText('Album').tap()
  // Uses the real picture unless a test passes other content.
  const photo = (name: string, buffer = image) => ({ name, mimeType: 'image/png', buffer })
  // Claims to be a PNG but contains text, so the app has to look at the content to reject it.
  const damaged = photo('damaged.png', Buffer.from('no picture'))
  await (await fileChooser).setFiles([photo('a.png'), damaged, photo('b.png'), photo('../c.png')])

  await expect(page.getByText('Unsupported file type')).toBeVisible()
  // Three of the four files remain, without the damaged one.
  await page.getByText('Done(3)').tap()
  // The pattern leaves open what becomes of the "../" in front of the last name.
  await expect(page.getByText(/a.png is stored, b.png is stored, .*c.png is stored/)).toBeVisible()
  await expect(page.locator('img[src^="blob:"]')).toHaveCount(3)

  await reloadOnceStored(page)
  await page.getByText('Fill three places').tap()
  // After the reload, each photo is listed once, under the recently used ones, and no longer among
  // those picked since the start.
  await expect(page.getByLabel('Preview')).toHaveCount(3)
  await expect(page.getByText('Recently used images')).toBeVisible()

  // Picking the same photo twice only adds it once.
  const file = join(import.meta.dirname, 'pictures/wide.png')
  for (let time = 0; time < 2; time++) {
    const fileChooser = page.waitForEvent('filechooser')
    await page.getByText('Album').tap()
    await (await fileChooser).setFiles(file)
    await expect(page.getByText('Done(1)')).toBeVisible()
  }
  // The three earlier photos plus one. Adding the file twice would give five.
  await expect(page.getByLabel('Preview')).toHaveCount(4)

  await page.getByLabel('Preview').first().tap()
  const preview = page.locator('[data-route="/ImagePreviewPage"]')
  // The viewer keeps several images in the page. The current one is marked as not hidden.
  const currentImage = preview.locator('[aria-hidden=false] img').first()
  const width = async () => (await currentImage.boundingBox())!.width
  // The image fills the screen's width of 412 pixels. With 0 digits, differences below half a
  // pixel are accepted.
  await expect.poll(width).toBeCloseTo(412, 0)
  const fingers = await touchGestures(page)
  await fingers.doubleTap([200, 400])
  await expect.poll(width).toBeGreaterThan(700)
  await fingers.doubleTap([200, 400])
  await expect.poll(width).toBeCloseTo(412, 0)
  // Swipes 240 pixels to the left, which shows the next photo. This works because the zoom was
  // reset before.
  await fingers.move([
    [320, 400],
    [80, 400],
  ])
  await expect(preview.getByLabel('Photo 2')).toHaveAttribute('aria-current', 'true')
})

test('photos picked before a restart can be used repeatedly', async ({ page }) => {
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('Fill three places').tap()
  const fileChooser = page.waitForEvent('filechooser')
  await page.getByText('Album').tap()
  await (await fileChooser).setFiles(
    ['a', 'b', 'c'].map((name) => ({ name, mimeType: 'image/png', buffer: image })),
  )
  await page.getByText('Done(3)').tap()
  await reloadOnceStored(page)

  // Two rounds, because the first use of a stored photo must not spoil it for the second.
  for (let time = 1; time < 3; time++) {
    await page.getByText('Fill three places').tap()
    for (let photo = 0; photo < 3; photo++) await page.getByLabel('Select').nth(photo).tap()
    await page.getByText('Done(3)').tap()
    // The reload removed all images from the page, so 3 are expected after the first round and 6
    // after the second.
    await expect(page.locator('img[src^="blob:"]')).toHaveCount(3 * time)
  }
})

test('the image viewer swipes between images, zooms with two fingers, and closes when going back', async ({
  page,
}) => {
  await openKitSection(page, 'Photos and files')
  const fingers = await touchGestures(page)
  await page.getByText('Look at three').tap()
  const viewer = page.locator('[data-route="/ImageBrowseWidget"]')
  const currentImage = viewer.locator('[aria-hidden=false] img').first()
  const width = async () => (await currentImage.boundingBox())!.width
  await expect(viewer.getByText('1 / 3')).toBeVisible()

  await fingers.move([
    [320, 500],
    [80, 500],
  ])
  await expect(viewer.getByText('2 / 3')).toBeVisible()
  await expect.poll(width).toBeCloseTo(412, 0)

  // The fingers start 40 pixels apart and end 200 apart, which is a factor of 5. From 412 pixels,
  // that would be 2060. The check below asks for more than 1000, which leaves room for a limit on
  // the zoom.
  await fingers.move(
    [
      [180, 500],
      [100, 500],
    ],
    [
      [220, 500],
      [300, 500],
    ],
  )
  await expect.poll(width).toBeGreaterThan(1000)
  // While zoomed in, one finger moves the image instead of changing to another one, so the counter
  // has to stay at 2.
  await fingers.move([
    [200, 500],
    [260, 520],
  ])
  await expect(viewer.getByText('2 / 3')).toBeVisible()
  // Back at its original size, the image shows that the zoom can also be undone with a double tap.
  await fingers.doubleTap([200, 500])
  await expect.poll(width).toBeCloseTo(412, 0)

  await page.goBack()
  await expect(viewer).toHaveCount(0)
  await expect(page.getByText('Look at three')).toBeVisible()
})

test("Zorvi's own pages get the user's token while they are open, and other pages open in a new tab", async ({
  page,
  context,
}) => {
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('A page of ours').tap()
  const ownPage = page.frameLocator('iframe')
  await expect(ownPage.getByText('What are credits?')).toBeVisible()
  const token = () => page.evaluate(() => localStorage.getItem('token'))
  // Requires at least 20 characters without spaces, so an empty or missing token fails.
  expect(await token()).toMatch(/^\S{20,}$/)
  // Leaves by the page's own link and checks that the token goes away together with the frame. It
  // runs again later, in a browser without the navigation API.
  const leave = async () => {
    await ownPage.getByText('Back to Zorvi').click()
    await expect(page.locator('iframe')).toHaveCount(0)
    expect(await token()).toBeNull()
  }
  await leave()

  // Imitates a token that was left behind because the app ended while one of the pages was open.
  await page.evaluate(() => localStorage.setItem('token', 'of an app that was stopped'))
  // The token must be removed even if the phone is never idle, because Zorvi's pages can be opened before that.
  await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }))
  // Like Safari before version 26.2.
  await page.addInitScript(() => Reflect.deleteProperty(window, 'navigation'))
  await page.reload()
  // Waits until the app has started, since removing the old token is its task.
  await page.getByText('A page of others').waitFor()
  expect(await token()).toBeNull()
  await page.getByText('A page of ours').tap()
  await leave()

  // Answers the request within the test, so it doesn't depend on the network.
  await context.route('https://example.com/', (route) => route.fulfill({ body: 'theirs' }))
  const newTab = context.waitForEvent('page')
  await page.getByText('A page of others').tap()
  const externalPage = await newTab
  await externalPage.waitForURL('https://example.com/')
  // The other page must not get a reference to the app's window.
  expect(await externalPage.evaluate(() => window.opener)).toBeNull()
})

test('an image is only fetched once for all tabs and later starts', async ({ page, context }) => {
  // Holds one entry for each request that reaches the server. Images served from a cache leave no
  // trace here.
  const requestedPaths: string[] = []
  const host = createHost(({ url }, response) => {
    requestedPaths.push(url!)
    // The first header lets the app read images from another origin. The second allows the browser
    // to keep them for an hour, so a repeated request for the same path shows that its HTTP cache
    // was bypassed.
    const headers = { 'Access-Control-Allow-Origin': '*', 'Cache-Control': 'max-age=3600' }
    if (url === '/gone') response.writeHead(404, headers).end()
    else if (url === '/endless') Readable.from(endlessStream()).pipe(response.writeHead(200, headers))
    else response.writeHead(200, { ...headers, 'Content-Type': 'image/png' }).end(image)
  }).listen(0)
  // Port 0 makes the system choose a free port, which is read back here.
  const hostUrl = `http://localhost:${(host.address() as AddressInfo).port}`
  const callFileCache = async (page: Page, action: 'url' | 'isCached' | 'invalidate', path: string) => {
    // The gallery's heading can appear before the global is set.
    await page.waitForFunction(() => 'fileCache' in window)
    const args = [action, hostUrl + path] as const
    // Turns a rejection into a plain value inside the page, so the test can compare it like any
    // other result.
    return page.evaluate(([action, url]) => fileCache[action](url).catch(() => 'failed'), args)
  }

  await openKitSection(page, 'Photos and files')
  expect(await callFileCache(page, 'url', '/a')).toMatch(/^blob:/)
  expect(await callFileCache(page, 'url', '/gone')).toBe('failed')
  const otherTab = await context.newPage()
  await openKitSection(otherTab, 'Photos and files')
  // Polls because storing may finish after the URL has been returned. The image was fetched by the
  // first tab, so a hit here means that the tabs share the cache.
  await expect.poll(() => callFileCache(otherTab, 'isCached', '/a')).toBe(true)
  expect(await callFileCache(otherTab, 'url', '/b')).toMatch(/^blob:/)

  // Messages can contain any URL as an image, and are rendered often. A failed image must not be fetched each time.
  for (const _ of [1, 2]) expect(await callFileCache(page, 'url', '/endless')).toBe('failed')
  expect(requestedPaths.filter((path) => path === '/endless')).toHaveLength(1)

  // An image that was damaged in transit is fetched again, and not taken from the browser's HTTP cache.
  await callFileCache(otherTab, 'invalidate', '/b')
  await callFileCache(otherTab, 'url', '/b')
  // One request from the first use and one after the invalidation.
  expect(requestedPaths.filter((path) => path === '/b')).toHaveLength(2)

  await page.reload()
  // With the server closed, the image has to come from the device. The count below confirms that
  // it was requested once in the whole test.
  host.close()
  expect(await callFileCache(page, 'url', '/a')).toMatch(/^blob:/)
  expect(requestedPaths.filter((path) => path === '/a')).toHaveLength(1)
})

test('sounds can be paused and resumed, and videos are played one after the other in the same player', async ({
  page,
}) => {
  await openKitSection(page, 'Sound and film')
  const status = page.locator('output')
  await page.getByText('Play', { exact: true }).tap()
  await expect(status).toHaveText('playing')
  await page.getByText('Pause').tap()
  await expect(status).toHaveText('paused')
  await page.getByText('Resume').tap()
  await expect(status).toHaveText('playing')
  // Nothing is tapped in between: the sound reaches its end by itself.
  await expect(status).toHaveText('stopped')

  // The locator has to match exactly one element, so this fails if a second player is added to the
  // page.
  const videoState = () =>
    page.locator('video').evaluate((video: HTMLVideoElement) => [video.src, video.paused])
  await page.getByText('Scene 1').tap()
  await expect.poll(videoState).toEqual([expect.stringMatching(/^blob:/), false])
  const [firstUrl] = await videoState()
  await page.getByText('Scene 2').tap()
  // A different URL that is not paused means that the player has moved on to the second scene.
  await expect.poll(videoState).toEqual([expect.not.stringMatching(firstUrl as string), false])
})

// No permission is granted in this test, so opening the camera within the app fails and leads to
// the notice.
test('without camera permission, shows a notice and offers the phone’s own camera app', async ({ page }) => {
  await openKitSection(page, 'Photos and files')
  await page.getByText('One photo').tap()
  await page.locator('[data-route="/AssetPicker"]').getByText('Camera').tap()
  await expect(page.getByText('We need to use your camera to take photos')).toBeVisible()

  const fileChooser = page.waitForEvent('filechooser')
  await page.getByText('Use camera').tap()
  await (await fileChooser).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: image })
  // Choosing a file in the phone's camera app has to close both the camera page and the picker
  // below it.
  await expect(page.locator('[data-route="/CameraPicker"], [data-route="/AssetPicker"]')).toHaveCount(0)
})

test('a photo can be taken with the camera, retaken, confirmed and uploaded', async ({ page, context }) => {
  await context.grantPermissions(['camera'])
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('One photo').tap()
  await page.locator('[data-route="/AssetPicker"]').getByText('Camera').tap()
  const camera = page.locator('[data-route="/CameraPicker"]')
  await camera.getByLabel('Take photo').tap()
  await camera.getByText('Retry').tap()
  // The button is available again only if Retry has returned to the live picture.
  await camera.getByLabel('Take photo').tap()
  await camera.getByText('Confirm').tap()
  // The app makes up the name itself, because a photo from the camera has none.
  await expect(page.getByText(/^IMG_\d+\.jpg is stored$/)).toBeVisible()
})

test('a downloaded file has a valid name', async ({ page }) => {
  await openKitSection(page, 'Photos and files')
  // Listens before the tap, since the download can start right away.
  const downloading = page.waitForEvent('download')
  await page.getByText('Download').tap()
  const download = await downloading
  expect(download.suggestedFilename()).toBe('zorvi_drawing.svg')
  // Asking for the path waits until the download is complete, so the whole file can be read.
  expect(readFileSync(await download.path(), 'utf8')).toContain('<svg')
})
