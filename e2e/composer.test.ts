/*
 * Tests the message field of a conversation: composing with an IME, mentions, drafts, and photos
 * from selection to upload. `openComposer` opens a conversation and returns its locators, along
 * with functions that compose and commit text through the DevTools protocol and attach files. The
 * tests combine these with ordinary key presses, then compare the field's value with the `mark`
 * elements that highlight mentions. Drafts are checked across navigation, reloads and tabs, which
 * requires the tabs to share one browser context.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Locator, Page } from '@playwright/test'
import sharp from 'sharp'
import { signIn } from './signIn'
import { expect, test } from './test'

const image = readFileSync(join(import.meta.dirname, 'pictures/wide.png'))
/**
 * The photos differ only in their names, which start at `0.png`. They share the same bytes.
 */
const photos = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    name: `${index}.png`,
    mimeType: 'image/png',
    buffer: image,
  }))

/** Opens the composer of a conversation, and simulates a keyboard with an IME. */
async function openComposer(page: Page, { group = 'Lisbon in May', isSignedIn = false } = {}) {
  const screen = page.locator('[data-route="/GroupChatMessagePage"]')
  const field = screen.getByRole('textbox')
  // Waits until a conversation left before has disappeared, since its field would otherwise be
  // taken for the new one. It can be called again after going back to the list.
  const open = async () => {
    await expect(screen).toHaveCount(0)
    await page.getByText(group).first().tap()
    await field.waitFor()
  }
  // Signing in again would end the session of the first tab.
  await (isSignedIn ? page.goto('/') : signIn(page))
  await open()
  // Playwright's keyboard can't leave a text uncommitted, so compositions need the DevTools
  // protocol, which only Chromium offers.
  const devTools = await page.context().newCDPSession(page)
  return {
    screen,
    field,
    open,
    send: screen.getByLabel('Send'),
    mentions: screen.locator('mark'),
    /** Composes this text in the IME without committing it, optionally in place of a part of the existing text. */
    compose: (text: string, replaced?: { from: number; to: number }) =>
      devTools.send('Input.imeSetComposition', {
        text,
        selectionStart: text.length,
        selectionEnd: text.length,
        ...(replaced && { replacementStart: replaced.from, replacementEnd: replaced.to }),
      }),
    // Ends the composition and puts this text in its place, as when the user accepts a suggestion.
    commit: (text: string) => devTools.send('Input.insertText', { text }),
    // Takes a number of generated photos or the files themselves. The file chooser is awaited
    // before the taps, because its event could otherwise be missed.
    async attach(files: number | ReturnType<typeof photos>) {
      const fileChooser = page.waitForEvent('filechooser')
      await screen.getByLabel('Add').tap()
      await screen.getByText('Photos').tap()
      await (await fileChooser).setFiles(typeof files === 'number' ? photos(files) : files)
    },
  }
}

test('text composed with an IME stays intact, and so do the mentions next to it', async ({ page }) => {
  const { field, mentions, send, screen, compose, commit } = await openComposer(page)
  await screen.getByLabel('@Zorvi').tap()
  await expect(field).toBeFocused()
  // Each step replaces the previous one, so the four steps produce a single word of two
  // characters.
  for (const text of ['か', 'かん', 'かんじ', '漢字']) await compose(text)
  await commit('漢字')
  await expect(field).toHaveValue('@Zorvi 漢字')
  await expect(mentions).toHaveText(['@Zorvi'])

  // The IME composes the existing name again, first with a typo, then without it.
  await compose('Zorvo', { from: 1, to: 6 })
  await expect(mentions).toHaveCount(0)
  await compose('Zorvi')
  await commit('Zorvi')
  await expect(field).toHaveValue('@Zorvi 漢字')
  await expect(mentions).toHaveText(['@Zorvi'])

  await page.keyboard.press('End')
  // The field holds nine characters, yet three presses empty it: two delete 漢字, and the third
  // removes the mention together with its space.
  for (let count = 0; count < 3; count++) await page.keyboard.press('Backspace')
  await expect(field).toHaveValue('')

  for (const text of ['안', '안녕']) await compose(text)
  // The text is sent while it is still being composed. The next composition must then start in an
  // empty field, without remains of the sent one.
  await send.tap()
  await expect(field).toHaveValue('')
  await expect(field).toBeFocused()
  await compose('네')
  await commit('네')
  await expect(field).toHaveValue('네')
  await expect(screen.getByText('안녕', { exact: true })).toBeVisible()

  // These 190 characters overflow the field, so it has to scroll to show the mention that is added
  // at the end.
  await commit(' and then some more'.repeat(10))
  await screen.getByLabel('@Zorvi').tap()
  await expect(mentions).toBeInViewport({ ratio: 1 })
})

test('"@" opens the list of members, and the text after it filters them', async ({ page }) => {
  const { field, mentions, screen, compose } = await openComposer(page)
  const picker = page.locator('[data-route="/ContactPickerModal"]:not([data-leaving])')
  await field.tap()
  await page.keyboard.type('hey @chl')
  await expect(picker.getByText('Chloe', { exact: true })).toBeVisible()
  await expect(picker.getByText('Ben', { exact: true })).toHaveCount(0)
  await picker.getByText('Chloe', { exact: true }).tap()
  await expect(field).toHaveValue('hey @Chloe ')
  await expect(mentions).toHaveText(['@Chloe'])
  await expect(field).toBeFocused()

  await page.keyboard.type('write to me@home')
  await expect(picker).toBeVisible()
  // An "@" within a word opens the list, too. Once dismissed, it must stay closed while the
  // address is completed, and the text must remain as typed.
  await page.goBack()
  await expect(picker).toHaveCount(0)
  await page.keyboard.type('.test')
  await expect(field).toHaveValue('hey @Chloe write to me@home.test')
  await expect(screen.getByLabel('Send')).toBeVisible()

  // The IME may still convert the text before the "@".
  for (const text of ['ねえ', 'ねえ＠']) await compose(text)
  // The full-width "＠" of Asian keyboards opens the list just like the ordinary one.
  await expect(picker).toBeVisible()
  // The conversion shortens the text before the "＠" from two characters to one. The filter has to
  // follow the sign to its new position, or it would start at the wrong character.
  await compose('姉＠chl')
  await expect(picker.getByText('Ben', { exact: true })).toHaveCount(0)
  await expect(picker.getByText('Chloe', { exact: true })).toBeVisible()
  // Four steps to the left pass "chl" and the "＠" itself. The caret is then in front of the sign,
  // so what is typed there no longer belongs to the filter.
  for (let count = 0; count < 4; count++) await page.keyboard.press('ArrowLeft')
  await page.keyboard.type('!')
  await expect(picker).toHaveCount(0)
})

test('typing a full name mentions the user, at any speed and with any keyboard', async ({ page }) => {
  const { field, mentions, screen, send, compose, commit } = await openComposer(page)
  const picker = page.locator('[data-route="/ContactPickerModal"]:not([data-leaving])')
  await field.tap()
  // The first six characters are the "@" and the five letters of the name, in the case in which
  // they were typed. Clearing the field prepares it for the next variant.
  const expectMention = async (text: string) => {
    await expect(field).toHaveValue(text)
    await expect(mentions).toHaveText([text.slice(0, 6)])
    await expect(picker).toHaveCount(0)
    await expect(field).toBeFocused()
    await field.fill('')
  }
  // Without a delay, the keys may arrive faster than the list can open or close, and none of them
  // may get lost.
  for (const delay of [0, 50]) {
    await page.keyboard.type('@zorvi draw a cat', { delay })
    await expectMention('@zorvi draw a cat')
  }
  // Some keyboards compose Latin words, too, and commit each one together with the space after it.
  await commit('@')
  for (const text of ['Z', 'Zor', 'Zorvi']) await compose(text)
  await commit('Zorvi ')
  for (const text of ['d', 'draw']) await compose(text)
  await commit('draw ')
  await expectMention('@Zorvi draw ')

  // Here the sign is part of the composition, and no space separates the name from the next word.
  // The mention must still end after the name.
  for (const text of ['＠', '＠ぞ', '＠Zorvi']) await compose(text)
  await commit('＠Zorvi')
  for (const text of ['ね', 'ねこ', '猫']) await compose(text)
  await commit('猫')
  await expectMention('＠Zorvi猫')

  await page.keyboard.type('@zo')
  await expect(picker.getByText('Zorvi', { exact: true })).toBeVisible()
  // Enter accepts the suggestion instead of sending the message or adding a line. The mention
  // brings its own space, so the next text starts without one.
  await page.keyboard.press('Enter')
  await page.keyboard.type('draw a cat')
  await expect(field).toHaveValue('@Zorvi draw a cat')
  await send.tap()
  await expect(screen.getByText('A cat')).toBeVisible()
})

test('a draft survives leaving and reloading, and can be sent once all photos are uploaded', async ({
  page,
  context,
}) => {
  // Like iOS before version 26.
  await context.addInitScript(() => Reflect.deleteProperty(FileSystemFileHandle.prototype, 'createWritable'))
  const { field, mentions, send, screen, open, attach } = await openComposer(page, { group: 'Sunday Supper' })
  // Only attachments contain a button to remove them, which distinguishes them from other list
  // items.
  const attachments = screen.getByRole('listitem').filter({ has: page.getByLabel('Remove') })
  // The route reads this variable for each request, so changing it later lets the retried uploads
  // through.
  let rejectsUploads = true
  await context.route('**/api/file/group_chat/upload', (route) =>
    rejectsUploads ? route.fulfill({ status: 413 }) : route.continue(),
  )
  await screen.getByLabel('@Zorvi').tap()
  await page.keyboard.type('which one?')
  await attach(2)
  await expect(screen.getByLabel('Retry')).toHaveCount(2)
  // Photos that failed to upload block sending, even though there is text to send.
  await expect(send).toHaveAttribute('aria-disabled', 'true')

  await page.goBack()
  await expect(screen).toHaveCount(0)
  await open()
  await expect(screen.getByLabel('Retry')).toHaveCount(2)
  await page.reload()
  await expect(field).toHaveValue('@Zorvi which one?')
  await expect(mentions).toHaveText(['@Zorvi'])
  // A `blob:` address is valid only as long as the document that created it. After the reload, the
  // previews must therefore come from stored image data.
  await expect(attachments.locator('img[src^="blob:"]')).toHaveCount(2)

  rejectsUploads = false
  await screen.getByLabel('Retry').first().tap()
  // Just the first photo was retried, so the second one still shows its error.
  await expect(screen.getByLabel('Retry')).toHaveCount(1)
  // A tap on the photo must not remove it, although browsers redirect taps to buttons nearby.
  await attachments.first().locator('img[src^="blob:"]').tap()
  // Removing the photo that failed is enough to allow sending, because the remaining one is
  // uploaded.
  await screen.getByLabel('Remove').last().tap()
  await expect(attachments).toHaveCount(1)
  await expect(send).toHaveAttribute('aria-disabled', 'false')
  await send.tap()
  await expect(field).toHaveValue('')
  await expect(attachments).toHaveCount(0)
  // The stored draft must be gone, too, or the reload would bring the sent text back.
  await page.reload()
  await expect(field).toHaveValue('')
})

test('picking more photos than allowed shows a notice and attaches only the first ones', async ({ page }) => {
  const { screen, attach } = await openComposer(page)
  // One more than allowed: the tenth photo is dropped, and the other nine are kept.
  await attach(10)
  await expect(page.getByText('Supports uploading up to 9 images.')).toBeVisible()
  await expect(screen.getByLabel('Remove')).toHaveCount(9)
})

test('converts HEIC and very large photos to JPEGs that all phones can show, and removes the location', async ({
  page,
}) => {
  // Collects the addresses of the sent photos from the messages to the server. The listener has to
  // exist before the app opens its socket.
  const urls: string[] = []
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => {
      // `\W+` skips the quotes and colon after the key, including backslashes if the JSON is
      // nested in a string. The address ends at the next quote or backslash.
      for (const [, url] of `${payload}`.matchAll(/attachment_url\W+(http[^"\\]+)/g)) urls.push(url!)
    }),
  )
  const { send, attach } = await openComposer(page)
  const hugePhoto = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(10_000, 5000)
    // Chromium can't encode a canvas without a rendering context, so one is created although
    // nothing is drawn.
    canvas.getContext('2d')
    const blob = await canvas.convertToBlob({ type: 'image/jpeg' })
    // Results of `evaluate` have to be serializable, so the bytes are returned as an array of
    // numbers.
    return Array.from(new Uint8Array(await blob.arrayBuffer()))
  })
  // The second image in this file is the main one. It has a wide color gamut, and must be rotated and mirrored.
  const rotatedPhoto = readFileSync(join(import.meta.dirname, 'pictures/turned.heic'))
  // Degrees, minutes and seconds are written as fractions, so this is 48° 8′ 0″.
  const location = { GPSLatitude: '48/1 8/1 0/1' }
  const photoWithLocation = await sharp(image).withExif({ IFD3: location }).jpeg().toBuffer()
  // The HEIC file has no MIME type, so the app can't rely on the type to recognize it.
  await attach([
    { name: 'IMG_1.HEIC', mimeType: '', buffer: rotatedPhoto },
    { name: 'view.jpg', mimeType: 'image/jpeg', buffer: Buffer.from(hugePhoto) },
    { name: 'home.jpg', mimeType: 'image/jpeg', buffer: photoWithLocation },
  ])
  await expect(send).toHaveAttribute('aria-disabled', 'false')
  await send.tap()
  await expect.poll(() => urls).toEqual(Array(3).fill(expect.stringMatching(/\.jpg$/)))
  const sentPhoto = await (await page.request.get(urls.pop()!)).body()
  // The first value proves that the original had metadata. Without it, the check of the sent photo
  // would pass for any image.
  expect([photoWithLocation.includes('Exif'), sentPhoto.includes('Exif')]).toEqual([true, false])

  const [small, large] = await page.evaluate(
    (urls) =>
      Promise.all(
        urls.map(async (url) => {
          const photo = await (await fetch(url)).blob()
          const bitmap = await createImageBitmap(photo)
          // Shrinking the photo to 2 × 2 pixels leaves one color for each quarter. The 16 values
          // are red, green, blue and alpha, from top left to bottom right.
          const context = new OffscreenCanvas(2, 2).getContext('2d')!
          context.drawImage(bitmap, 0, 0, 2, 2)
          const { data } = context.getImageData(0, 0, 2, 2)
          return { type: photo.type, pixels: bitmap.width * bitmap.height, colors: Array.from(data) }
        }),
      ),
    urls,
  )
  // A precision of -1 allows a difference of less than 5, so 218 also accepts 214 or 222. JPEG
  // compression changes colors slightly.
  const closeTo = (...colors: number[]) => colors.map((value) => expect.closeTo(value, -1))
  // Red is expected at the top left, white at the bottom left and blue on the right. A missing
  // rotation or reflection would move these colors.
  expect(small).toEqual({
    type: 'image/jpeg',
    pixels: 64 * 64,
    colors: closeTo(218, 0, 0, 255, 2, 0, 208, 255, 255, 255, 255, 255, 2, 0, 208, 255),
  })
  // The original has 50 million pixels. It must shrink to at most 16,777,216, but the lower bound
  // keeps it from losing more detail than necessary.
  expect(large!.pixels).toBeGreaterThan(10_000_000)
  expect(large!.pixels).toBeLessThanOrEqual(4096 * 4096)
})

test('tabs share the draft and its attachments, and sending it in one tab clears it in the other', async ({
  page,
  context,
}) => {
  const { field, screen, attach } = await openComposer(page)
  await field.fill('Look')
  const otherTab = await context.newPage()
  // The new tab belongs to the same context, so it shares the session and storage with the first
  // one.
  const second = await openComposer(otherTab, { isSignedIn: true })
  await expect(second.field).toHaveValue('Look')

  await second.field.fill('Look at')
  await attach(1)
  const photos = (screen: Locator) => screen.getByRole('button', { name: 'Remove' })
  await expect(photos(second.screen)).toHaveCount(1)
  // Attaching a photo in the first tab must not bring back its older text, "Look", over the newer
  // one from the second tab.
  await expect(field).toHaveValue('Look at')
  // The second tab sends a photo that was picked in the first one, so it can't depend on having
  // the file chosen there.
  await second.send.tap()
  await expect(field).toHaveValue('')
  await expect(photos(screen)).toHaveCount(0)

  // Neither tab may write its old copy of the draft back to the storage after sending.
  for (const tab of [page, otherTab]) await tab.reload()
  await expect(field).toHaveValue('')
})
