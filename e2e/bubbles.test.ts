/*
 * Drives the conversation page by touch and checks what opens from its messages: the menu of a
 * long press, the assistant's cards, a link shared with another app, and the full text of long
 * messages. Each test starts with `openConversation`, whose locator limits later queries to the
 * conversation, and then sends a question through `askAssistant` or opens a menu through
 * `longPress`. Pages and overlays are recognized by their `data-route` attribute, so an overlay
 * has closed once its locator matches nothing.
 */
import type { Locator, Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

async function openConversation(page: Page, email: string): Promise<Locator> {
  await signIn(page, email)
  await page.getByText('Lisbon in May').first().tap()
  return page.locator('[data-route="/GroupChatMessagePage"]')
}

async function askAssistant(chat: Locator, question: string) {
  await chat.getByRole('button', { name: '@Zorvi' }).tap()
  await chat.getByRole('textbox').pressSequentially(question)
  await chat.getByRole('button', { name: 'Send' }).tap()
}

/** Opens the menu of a message. */
async function longPress(page: Page, message: Locator) {
  // A trial click waits until the message has stopped moving.
  await message.click({ trial: true })
  // The box must be read after the trial click, which also scrolls the message into view. Its
  // coordinates are relative to the viewport, and the finger lands 10 pixels inside the top left
  // corner: a box at (16, 300) is pressed at (26, 310).
  const { x, y } = (await message.boundingBox())!
  const menu = page.locator('[data-route="/AnimatedScaleOverlay"]')
  await (await touchGestures(page)).longPress([x + 10, y + 10], menu)
}

test('a long press opens a menu to copy, quote and react, and all members see the reaction', async ({
  page,
  browser,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const chat = await openConversation(page, 'ana@zorvi.test')
  const message = chat.getByText('Ok maybe four')
  const menu = page.locator('[data-route="/AnimatedScaleOverlay"]')

  await longPress(page, message)
  await menu.getByRole('button', { name: 'Copy' }).tap()
  // Writing to the clipboard is asynchronous, so it is read repeatedly until the text arrives.
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('Ok maybe four')
  // The toast covers the newest message, unless it has already disappeared.
  const toast = page.getByRole('status').getByText('Copied')
  // A failed tap is ignored, because the toast may vanish at any moment. The timeout keeps a
  // missing toast from using up the time of the whole test.
  await toast.tap({ timeout: 5000 }).catch(() => {})

  await longPress(page, message)
  await menu.getByRole('button', { name: 'Quote' }).tap()
  // The text now occurs in the original and in the quote, so later steps have to choose one with
  // `first()`.
  await expect(message).toHaveCount(2)

  await longPress(page, message.first())
  await menu.getByRole('button', { name: 'love' }).tap()
  await expect(menu).toHaveCount(0)
  // Takes the conversation as a parameter because it is used for both users. The exact match keeps
  // a "1" inside a longer text, such as a time, from counting as the reaction.
  const reactionCount = (chat: Locator) =>
    chat.locator('article', { hasText: 'Ok maybe four' }).getByText('1', { exact: true })
  await expect(reactionCount(chat)).toBeVisible()

  // `browser.newPage()` creates a context of its own, so both users stay signed in side by side.
  const bensPage = await browser.newPage()
  const bensChat = await openConversation(bensPage, 'ben@zorvi.test')
  await reactionCount(bensChat).click()
  await expect(
    bensPage.locator('[data-route="/MessageLikeBottomDisplayWidget"]').getByText('Ana'),
  ).toBeVisible()
  await bensPage.goBack()

  // When the sender recalls a message, its menu closes, too.
  await bensChat.getByRole('textbox').fill('Wrong group')
  await bensChat.getByRole('button', { name: 'Send' }).click()
  await longPress(page, chat.getByText('Wrong group'))
  await bensChat.getByText('Wrong group').click({ button: 'right' })
  await bensPage.getByRole('button', { name: 'Recall' }).click()
  // Nothing on the first user's page has closed the menu since the long press, so only the recall
  // can have done it.
  await expect(menu).toHaveCount(0)
  await expect(chat.getByText('Wrong group')).toHaveCount(0)
  await bensPage.close()
})

test('the assistant’s search results, images and filters open from their cards', async ({ page }) => {
  const chat = await openConversation(page, 'chloe@zorvi.test')

  await askAssistant(chat, 'search night trains')
  await chat.getByText('3 Sources').tap()
  await expect(page.getByText('Why night trains are back')).toBeVisible()
  await page.goBack()

  await askAssistant(chat, 'draw a lighthouse')
  await chat.getByRole('button', { name: 'A lighthouse' }).tap()
  await expect(page.locator('[data-route="/MediaPreviewDialog"] img').first()).toBeVisible()
  await page.goBack()

  await askAssistant(chat, 'filter Golden hour')
  await chat.getByText('Remix').tap()
  await expect(page.locator('[data-route="/ImagePickerPageOnlyFilters"]')).toBeVisible()
})

test('an image by the assistant can be shared with another app as a public link', async ({
  page,
  context,
}) => {
  // The route is set on the context, because a route on `page` wouldn't apply to the new tab.
  await context.route('https://wa.me/**', (route) => route.fulfill({ body: 'theirs' }))
  const chat = await openConversation(page, 'ana@zorvi.test')
  await askAssistant(chat, 'draw a lighthouse')
  await longPress(page, chat.getByRole('button', { name: 'A lighthouse' }))
  await page.getByText('Forward').tap()
  // Waiting has to begin before the tap, or the tab could open unnoticed.
  const newTab = context.waitForEvent('page')
  await page.getByText('WhatsApp').tap()
  const whatsApp = await newTab
  // Without an opener, the other site can't navigate the tab of the app.
  expect(await whatsApp.evaluate(() => window.opener)).toBeNull()
  // `searchParams` decodes the text, which is the image's name, a space and the link. Removing "A
  // lighthouse " leaves just the link.
  const sharedText = new URL(whatsApp.url()).searchParams.get('text')!
  const image = await page.request.get(sharedText.replace('A lighthouse ', ''))
  expect(image.headers()['content-type']).toBe('image/jpeg')
})

test('long messages are truncated, and “View all” shows the full text', async ({ page }) => {
  const chat = await openConversation(page, 'ana@zorvi.test')
  await askAssistant(chat, 'how do I cook dinner')
  const answer = chat.locator('article', { hasText: 'lemon butter pasta' })
  await answer.getByText('View all').tap()
  const fullText = page.locator('[data-route="/ChatMessageDetail"]')
  await expect(fullText.getByText('counts as a salad')).toBeVisible()
  await fullText.getByText('counts as a salad').tap()
  await expect(fullText).toHaveCount(0)

  // In the menu, a message that is taller than the available space can be scrolled to its end.
  const { width, height } = page.viewportSize()!
  // The low viewport makes the message taller than the space in the menu, which the check before
  // the swipe confirms.
  await page.setViewportSize({ width, height: 480 })
  await longPress(page, answer.getByText('lemon butter pasta'))
  const menu = page.locator('[data-route="/AnimatedScaleOverlay"]')
  const end = menu.getByText('View all')
  await expect(end).not.toBeInViewport()
  // The finger moves up by 140 pixels, which scrolls towards the end of the message.
  await (await touchGestures(page)).move([
    [200, 200],
    [200, 60],
  ])
  await expect(end).toBeInViewport()
  await page.goBack()
  await page.setViewportSize({ width, height })

  // The text has 5 + 40 × 16 + 4 = 649 characters, and "and stir" occurs only at its very end.
  await chat.getByRole('textbox').fill(`Ben, ${'chop it all and '.repeat(40)}stir`)
  await chat.getByRole('button', { name: 'Send' }).tap()
  await chat.locator('article', { hasText: 'Ben, chop' }).getByText('View all').tap()
  await expect(fullText.getByText('and stir')).toBeVisible()
  await page.goBack()

  // Ten short lines, 100 characters in total, must stay below the limit for truncation.
  await chat.getByRole('textbox').fill('Ten lines\n'.repeat(10))
  await chat.getByRole('button', { name: 'Send' }).tap()
  const shortMessage = chat.locator('article', { hasText: 'Ten lines' })
  // The message has to be visible first, because the count of 0 below would also hold before it
  // appears.
  await expect(shortMessage).toBeVisible()
  await expect(shortMessage.getByText('View all')).toHaveCount(0)
})
