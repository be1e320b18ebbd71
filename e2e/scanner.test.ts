import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { qrModules } from '../src/platform/qr/qrCode'
import { openBrowser } from './openBrowser'
import { signIn } from './signIn'
import { expect, test } from './test'

test('a person’s card is read by another’s camera, and makes them contacts', async ({
  page,
  demoBackend,
  playwright: { chromium },
}) => {
  await signIn(page, 'ana@zorvi.test')
  await openScanner(page)
  await page.getByRole('button', { name: 'My Qr Code' }).click()
  await expect(page.getByRole('heading', { name: 'Ana' })).toBeVisible()
  const card = await page.getByRole('img', { name: 'My Qr Code' }).screenshot()

  const other = await openBrowser(chromium, demoBackend.url, { videoFile: await cameraVideoOf(page, card) })
  await signIn(other, 'ben@zorvi.test')
  await openScanner(other)
  await expect(other.getByText('Friend added')).toBeVisible()
  await expect(other.locator('[data-route="/InvitePeople"]').getByText('Ana')).toBeVisible()

  // From there on, the same code has nothing new to say.
  await expect(other.locator('[data-route="/NewContactPage"]')).toHaveCount(0)
  await other.getByText('New Contact').first().click()
  await other.getByText('Add via QR code').click()
  await expect(other.getByText('You are already friends~')).toBeVisible()
  await other.context().browser()!.close()
})

test('photos from the album are read, too: a foreign code shows its text, none is said so', async ({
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

  await pickFromAlbum(page, await photoOfCode(page, `${new URL(page.url()).origin}/userinfo/1000000003`))
  await expect(page.getByText('This is your own QR code.')).toBeVisible()
  await expect(page.locator('[data-route="/QRCodeScanPage"]')).toHaveCount(0)
})

test('who scans another’s card from the own one is in a new group with them', async ({ page }) => {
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
  await page.goBack()
  await expect(page.locator('[data-route="/MineInfoPage"]')).toHaveCount(0)
})

async function openScanner(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Create Group Chat' }).click()
  await page.getByText('New Contact').click()
  await page.getByText('Add via QR code').click()
}

async function pickFromAlbum(page: Page, buffer: Buffer): Promise<void> {
  const opening = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Album' }).click()
  await (await opening).setFiles({ name: 'photo.png', mimeType: 'image/png', buffer })
}

/** A code on a table that is not quite white, seen at an angle; without a text, only the table. */
async function photoOfCode(page: Page, text: string): Promise<Buffer> {
  const table = await page.context().newPage()
  const rows = text ? qrModules(text) : []
  const dots = rows.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
  const size = rows.length
  await table.setContent(`<body style="background:#cba">
    <svg viewBox="-4 -4 ${size + 8} ${size + 8}" style="width:60%;margin:20%;background:#eee;rotate:20deg">
      <path d="${dots.join('')}"/></svg>`)
  const photo = await table.screenshot()
  await table.close()
  return photo
}

/** As the film that a camera gives: one grey picture, again and again. */
async function cameraVideoOf(page: Page, photo: Buffer): Promise<string> {
  const [width, height] = [640, 480]
  const grey = await page.evaluate(
    async ({ photo, width, height }) => {
      const bytes = Uint8Array.from(atob(photo), (letter) => letter.charCodeAt(0))
      const picture = await createImageBitmap(new Blob([bytes]))
      const paint = new OffscreenCanvas(width, height).getContext('2d')!
      paint.fillStyle = '#666'
      paint.fillRect(0, 0, width, height)
      paint.drawImage(picture, (width - 400) / 2, (height - 400) / 2, 400, 400)
      const { data } = paint.getImageData(0, 0, width, height)
      return Array.from({ length: width * height }, (_, index) => data[index * 4 + 1]!)
    },
    { photo: photo.toString('base64'), width, height },
  )
  const colours = Buffer.alloc((width * height) / 2, 128)
  const frame = Buffer.concat([Buffer.from('FRAME\n'), Buffer.from(grey), colours])
  const header = Buffer.from(`YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\n`)
  const path = join(mkdtempSync(join(tmpdir(), 'zorvi-film-')), 'camera.y4m')
  writeFileSync(path, Buffer.concat([header, frame, frame]))
  return path
}
