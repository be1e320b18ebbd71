import { readFileSync } from 'node:fs'
import { createServer as createHost } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

const picture = readFileSync(join(import.meta.dirname, 'pictures/wide.png'))

declare global {
  /** The gallery lays it open. */
  var fileCache: Record<'url' | 'isCached' | 'invalidate', (url: string) => Promise<unknown>>
}

function* endlessStream() {
  while (true) yield Buffer.alloc(1024 * 1024)
}

async function openKitSection(page: Page, room: string) {
  await page.goto(`/kit#${encodeURIComponent(room)}`)
  await page.getByRole('heading', { name: room }).waitFor()
}

/** Started anew before the phone has kept what was chosen, the app would not offer all of it again. */
async function reloadOnceStored(page: Page) {
  const photos = page.getByLabel('Preview')
  await expect(async () => {
    await expect(photos).toHaveCount(0)
    await page.getByText('Fill three places').tap()
    // Each stands there twice then: among those used last, and among those of this run.
    await expect(photos)
      .toHaveCount(6, { timeout: 2000 })
      .finally(() => page.goBack())
  }).toPass()
  await page.reload()
}

test('photos are chosen, uploaded, shown from there, and offered first the next time', async ({ page }) => {
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('Fill three places').tap()
  const choosing = page.waitForEvent('filechooser')
  await page.getByText('Album').tap()
  const photo = (name: string, buffer = picture) => ({ name, mimeType: 'image/png', buffer })
  const damaged = photo('damaged.png', Buffer.from('no picture'))
  await (await choosing).setFiles([photo('a.png'), damaged, photo('b.png'), photo('../c.png')])

  await expect(page.getByText('Unsupported file type')).toBeVisible()
  await page.getByText('Done(3)').tap()
  await expect(page.getByText(/a.png is stored, b.png is stored, .*c.png is stored/)).toBeVisible()
  await expect(page.locator('img[src^="blob:"]')).toHaveCount(3)

  await reloadOnceStored(page)
  await page.getByText('Fill three places').tap()
  await expect(page.getByLabel('Preview')).toHaveCount(3)
  await expect(page.getByText('Recently used images')).toBeVisible()

  // Picked again, a photo is still one photo.
  const file = join(import.meta.dirname, 'pictures/wide.png')
  for (let time = 0; time < 2; time++) {
    const choosing = page.waitForEvent('filechooser')
    await page.getByText('Album').tap()
    await (await choosing).setFiles(file)
    await expect(page.getByText('Done(1)')).toBeVisible()
  }
  await expect(page.getByLabel('Preview')).toHaveCount(4)

  await page.getByLabel('Preview').first().tap()
  const preview = page.locator('[data-route="/ImagePreviewPage"]')
  const shown = preview.locator('[aria-hidden=false] img').first()
  const width = async () => (await shown.boundingBox())!.width
  await expect.poll(width).toBeCloseTo(412, 0)
  const fingers = await touchGestures(page)
  await fingers.doubleTap([200, 400])
  await expect.poll(width).toBeGreaterThan(700)
  await fingers.doubleTap([200, 400])
  await expect.poll(width).toBeCloseTo(412, 0)
  await fingers.move([
    [320, 400],
    [80, 400],
  ])
  await expect(preview.getByLabel('Photo 2')).toHaveAttribute('aria-current', 'true')
})

test('a photo of an earlier day can be used again and again', async ({ page }) => {
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('Fill three places').tap()
  const choosing = page.waitForEvent('filechooser')
  await page.getByText('Album').tap()
  await (await choosing).setFiles(
    ['a', 'b', 'c'].map((name) => ({ name, mimeType: 'image/png', buffer: picture })),
  )
  await page.getByText('Done(3)').tap()
  await reloadOnceStored(page)

  for (let time = 1; time < 3; time++) {
    await page.getByText('Fill three places').tap()
    for (let photo = 0; photo < 3; photo++) await page.getByLabel('Select').nth(photo).tap()
    await page.getByText('Done(3)').tap()
    await expect(page.locator('img[src^="blob:"]')).toHaveCount(3 * time)
  }
})

test('pictures turn, grow under two fingers, and back puts them away', async ({ page }) => {
  await openKitSection(page, 'Photos and files')
  const fingers = await touchGestures(page)
  await page.getByText('Look at three').tap()
  const viewer = page.locator('[data-route="/ImageBrowseWidget"]')
  const shown = viewer.locator('[aria-hidden=false] img').first()
  const width = async () => (await shown.boundingBox())!.width
  await expect(viewer.getByText('1 / 3')).toBeVisible()

  await fingers.move([
    [320, 500],
    [80, 500],
  ])
  await expect(viewer.getByText('2 / 3')).toBeVisible()
  await expect.poll(width).toBeCloseTo(412, 0)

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
  await fingers.move([
    [200, 500],
    [260, 520],
  ])
  await expect(viewer.getByText('2 / 3')).toBeVisible()
  await fingers.doubleTap([200, 500])
  await expect.poll(width).toBeCloseTo(412, 0)

  await page.goBack()
  await expect(viewer).toHaveCount(0)
  await expect(page.getByText('Look at three')).toBeVisible()
})

test("the product's own pages act for the user while they are open; others get a window of their own", async ({
  page,
  context,
}) => {
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('A page of ours').tap()
  const ours = page.frameLocator('iframe')
  await expect(ours.getByText('What are credits?')).toBeVisible()
  const token = () => page.evaluate(() => localStorage.getItem('token'))
  expect(await token()).toMatch(/^\S{20,}$/)
  const leave = async () => {
    await ours.getByText('Back to Zorvi').click()
    await expect(page.locator('iframe')).toHaveCount(0)
    expect(await token()).toBeNull()
  }
  await leave()

  await page.evaluate(() => localStorage.setItem('token', 'of an app that was stopped'))
  // So busy a phone that it never rests: a page of ours may be open before it does.
  await page.addInitScript(() => Object.assign(window, { requestIdleCallback: () => 0 }))
  // As in Safari before 26.2.
  await page.addInitScript(() => Reflect.deleteProperty(window, 'navigation'))
  await page.reload()
  await page.getByText('A page of others').waitFor()
  expect(await token()).toBeNull()
  await page.getByText('A page of ours').tap()
  await leave()

  await context.route('https://example.com/', (route) => route.fulfill({ body: 'theirs' }))
  const opening = context.waitForEvent('page')
  await page.getByText('A page of others').tap()
  const theirs = await opening
  await theirs.waitForURL('https://example.com/')
  expect(await theirs.evaluate(() => window.opener)).toBeNull()
})

test('a picture of the network is fetched once, for all tabs and later starts', async ({ page, context }) => {
  const asked: string[] = []
  const host = createHost(({ url }, reply) => {
    asked.push(url!)
    const headers = { 'Access-Control-Allow-Origin': '*', 'Cache-Control': 'max-age=3600' }
    if (url === '/gone') reply.writeHead(404, headers).end()
    else if (url === '/endless') Readable.from(endlessStream()).pipe(reply.writeHead(200, headers))
    else reply.writeHead(200, { ...headers, 'Content-Type': 'image/png' }).end(picture)
  }).listen(0)
  const address = `http://localhost:${(host.address() as AddressInfo).port}`
  const ask = async (page: Page, action: 'url' | 'isCached' | 'invalidate', path: string) => {
    await page.waitForFunction(() => 'fileCache' in window)
    const question = [action, address + path] as const
    return page.evaluate(([action, url]) => fileCache[action](url).catch(() => 'failed'), question)
  }

  await openKitSection(page, 'Photos and files')
  expect(await ask(page, 'url', '/a')).toMatch(/^blob:/)
  expect(await ask(page, 'url', '/gone')).toBe('failed')
  const other = await context.newPage()
  await openKitSection(other, 'Photos and files')
  await expect.poll(() => ask(other, 'isCached', '/a')).toBe(true)
  expect(await ask(other, 'url', '/b')).toMatch(/^blob:/)

  // Somebody's message may name anything as its picture, and is looked at often.
  for (const _ of [1, 2]) expect(await ask(page, 'url', '/endless')).toBe('failed')
  expect(asked.filter((path) => path === '/endless')).toHaveLength(1)

  // One that was damaged on its way isn't taken from the browser's own cache again.
  await ask(other, 'invalidate', '/b')
  await ask(other, 'url', '/b')
  expect(asked.filter((path) => path === '/b')).toHaveLength(2)

  await page.reload()
  host.close()
  expect(await ask(page, 'url', '/a')).toMatch(/^blob:/)
  expect(asked.filter((path) => path === '/a')).toHaveLength(1)
})

test('sound starts, rests and ends; films change in one player', async ({ page }) => {
  await openKitSection(page, 'Sound and film')
  const status = page.locator('output')
  await page.getByText('Play', { exact: true }).tap()
  await expect(status).toHaveText('playing')
  await page.getByText('Pause').tap()
  await expect(status).toHaveText('paused')
  await page.getByText('Resume').tap()
  await expect(status).toHaveText('playing')
  await expect(status).toHaveText('stopped')

  const film = () => page.locator('video').evaluate((video: HTMLVideoElement) => [video.src, video.paused])
  await page.getByText('Scene 1').tap()
  await expect.poll(film).toEqual([expect.stringMatching(/^blob:/), false])
  const [first] = await film()
  await page.getByText('Scene 2').tap()
  await expect.poll(film).toEqual([expect.not.stringMatching(first as string), false])
})

test('without its permission the camera says so, and offers the one of the phone', async ({ page }) => {
  await openKitSection(page, 'Photos and files')
  await page.getByText('One photo').tap()
  await page.locator('[data-route="/AssetPicker"]').getByText('Camera').tap()
  await expect(page.getByText('We need to use your camera to take photos')).toBeVisible()

  const choosing = page.waitForEvent('filechooser')
  await page.getByText('Use camera').tap()
  await (await choosing).setFiles({ name: 'a.png', mimeType: 'image/png', buffer: picture })
  await expect(page.locator('[data-route="/CameraPicker"], [data-route="/AssetPicker"]')).toHaveCount(0)
})

test('a photo of the camera is taken again, confirmed and uploaded', async ({ page, context }) => {
  await context.grantPermissions(['camera'])
  await signIn(page)
  await openKitSection(page, 'Photos and files')
  await page.getByText('One photo').tap()
  await page.locator('[data-route="/AssetPicker"]').getByText('Camera').tap()
  const camera = page.locator('[data-route="/CameraPicker"]')
  await camera.getByLabel('Take photo').tap()
  await camera.getByText('Retry').tap()
  await camera.getByLabel('Take photo').tap()
  await camera.getByText('Confirm').tap()
  await expect(page.getByText(/^IMG_\d+\.jpg is stored$/)).toBeVisible()
})

test('a download arrives under a name that the phone can keep', async ({ page }) => {
  await openKitSection(page, 'Photos and files')
  const downloading = page.waitForEvent('download')
  await page.getByText('Download').tap()
  const download = await downloading
  expect(download.suggestedFilename()).toBe('zorvi_drawing.svg')
  expect(readFileSync(await download.path(), 'utf8')).toContain('<svg')
})
