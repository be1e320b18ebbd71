/*
 * Tests the QR code scanner with both of its sources, the camera and photos from the album. For
 * the camera, a screenshot of one user's code becomes a video file that a second browser plays as
 * its camera picture. For the album, a helper page draws a code, and its screenshot goes to the
 * file chooser straight from memory. `openScanner` starts from the home page, so a user has to be
 * signed in first.
 */
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { qrModules } from '../src/platform/qr/qrCode'
import { openPageWithFakeMedia } from './openPageWithFakeMedia'
import { signIn } from './signIn'
import { expect, test } from './test'

test('scanning a user’s QR code with the camera adds them as a contact', async ({
  page,
  demoBackend,
  playwright: { chromium },
}) => {
  await signIn(page, 'ana@zorvi.test')
  await openScanner(page)
  await page.getByRole('button', { name: 'My Qr Code' }).click()
  await expect(page.getByRole('heading', { name: 'Ana' })).toBeVisible()
  // The code is taken from the screen as the app draws it, so the test covers both showing and
  // reading a code.
  const qrCode = await page.getByRole('img', { name: 'My Qr Code' }).screenshot()

  // The video has to exist before this browser is launched, which is why Ben can't simply get
  // another page of the first browser.
  const ben = await openPageWithFakeMedia(chromium, demoBackend.url, {
    videoFile: await cameraVideoOf(page, qrCode),
  })
  await signIn(ben, 'ben@zorvi.test')
  await openScanner(ben)
  await expect(ben.getByText('Friend added')).toBeVisible()
  await expect(ben.locator('[data-route="/InvitePeople"]').getByText('Ana')).toBeVisible()

  // Scanning the same code again only shows that they are already friends.
  await expect(ben.locator('[data-route="/NewContactPage"]')).toHaveCount(0)
  await ben.getByText('New Contact').first().click()
  await ben.getByText('Add via QR code').click()
  await expect(ben.getByText('You are already friends~')).toBeVisible()
  // `closeContexts` only closes the contexts of the `browser` fixture. This browser was launched
  // separately, so the test closes it itself.
  await ben.context().browser()!.close()
})

test('scans photos from the album: shows the text of unknown codes, and reports photos without a code', async ({
  page,
}) => {
  await signIn(page, 'chloe@zorvi.test')
  await openScanner(page)
  await pickFromAlbum(page, await photoOfCode(page, 'Table 7, by the window'))
  await expect(page.getByText('Table 7, by the window')).toBeVisible()
  await page.getByRole('button', { name: 'Copy' }).click()

  await pickFromAlbum(page, await photoOfCode(page, ''))
  await expect(page.getByText('QR Code Not Recognized')).toBeVisible()
  await page.getByText('Tap The Screen To Continue Scanning').click()

  // Chloe's own id, see `demoAccounts`.
  await pickFromAlbum(page, await photoOfCode(page, `${new URL(page.url()).origin}/userinfo/1000000003`))
  await expect(page.getByText('This is your own QR code.')).toBeVisible()
  await expect(page.locator('[data-route="/QRCodeScanPage"]')).toHaveCount(0)
})

test('scanning a user’s QR code from one’s own QR code page opens a new group with them', async ({
  page,
}) => {
  await signIn(page, 'chloe@zorvi.test')
  await page.getByRole('button', { name: 'Profile' }).click()
  await page.getByRole('button', { name: 'My Qr Code' }).click()
  await page.getByRole('button', { name: 'Scan' }).click()
  await pickFromAlbum(
    page,
    await photoOfCode(page, `${new URL(page.url()).origin}/userinfo/1000000002?user_name=Ben`),
  )
  const chat = page.locator('[data-route="/GroupChatMessagePage"]')
  await expect(chat.getByRole('heading', { name: /Ben/ })).toBeVisible()
  // The chat must not lie on top of the page where the scan began: one step back may not return to
  // `/MineInfoPage`.
  await page.goBack()
  await expect(page.locator('[data-route="/MineInfoPage"]')).toHaveCount(0)
})

async function openScanner(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Create Group Chat' }).click()
  await page.getByText('New Contact').click()
  await page.getByText('Add via QR code').click()
}

async function pickFromAlbum(page: Page, buffer: Buffer): Promise<void> {
  // Waiting starts before the click and is awaited after it. If it started later, the event could
  // already be over, and the wait would time out.
  const fileChooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Album' }).click()
  await (await fileChooser).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
}

/** A photo of a rotated QR code on a colored table. Without a text, only the table. */
async function photoOfCode(page: Page, text: string): Promise<Buffer> {
  // A separate page keeps the app's own page, with its open scanner, untouched.
  const table = await page.context().newPage()
  const rows = text ? qrModules(text) : []
  // Each dark module becomes a square of one unit. A row 0 of dark, light, dark gives `M0
  // 0h1v1h-1z`, an empty string and `M2 0h1v1h-1z`.
  const dots = rows.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
  const size = rows.length
  // The view box adds a light margin of four modules on each side, which readers need to find the
  // code. With 25 modules it is `-4 -4 33 33`.
  await table.setContent(`<body style="background:#cba">
    <svg viewBox="-4 -4 ${size + 8} ${size + 8}" style="width:60%;margin:20%;background:#eee;rotate:20deg">
      <path d="${dots.join('')}"/></svg>`)
  const photo = await table.screenshot()
  await table.close()
  return photo
}

/** Converts a photo to a grayscale video file that the fake camera plays. */
async function cameraVideoOf(page: Page, photo: Buffer): Promise<string> {
  const [width, height] = [640, 480]
  // The browser decodes the image, as Node has no decoder of its own. Arguments of `evaluate` are
  // serialized, so the photo travels as base64 text.
  const grayLevels = await page.evaluate(
    async ({ photo, width, height }) => {
      const bytes = Uint8Array.from(atob(photo), (character) => character.charCodeAt(0))
      const bitmap = await createImageBitmap(new Blob([bytes]))
      const context = new OffscreenCanvas(width, height).getContext('2d')!
      context.fillStyle = '#666'
      context.fillRect(0, 0, width, height)
      // The photo is scaled to 400 by 400 pixels and centered, with its corner at (120, 40). Gray
      // fills the rest of the picture.
      context.drawImage(bitmap, (width - 400) / 2, (height - 400) / 2, 400, 400)
      const { data } = context.getImageData(0, 0, width, height)
      // The pixels are in RGBA order with four bytes each, so `index * 4 + 1` is the green value,
      // used here as the brightness. Pixel 2 has it in byte 9.
      return Array.from({ length: width * height }, (_, index) => data[index * 4 + 1]!)
    },
    { photo: photo.toString('base64'), width, height },
  )
  // In 4:2:0 video, each of the two color planes has a quarter as many samples as the picture has
  // pixels. Together that is 640 × 480 / 2 = 153,600 bytes, and 128 means no color.
  const neutralColors = Buffer.alloc((width * height) / 2, 128)
  const frame = Buffer.concat([Buffer.from('FRAME\n'), Buffer.from(grayLevels), neutralColors])
  // The header must agree with the frames: `C420jpeg` announces the plane sizes used above. At ten
  // frames per second (`F10:1`), the two frames last 0.2 seconds.
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`)
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-film-')), 'camera.y4m')
  writeFileSync(path, Buffer.concat([header, frame, frame]))
  return path
}
