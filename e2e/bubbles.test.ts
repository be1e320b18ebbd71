import type { Locator, Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'
import { touchGestures } from './touchGestures'

async function openConversation(page: Page, email: string): Promise<Locator> {
  await signIn(page, email)
  await page.getByText('Lisbon in May').first().tap()
  return page.locator('[data-route="/GroupChatMessagePage"]')
}

async function askAssistant(talk: Locator, question: string) {
  await talk.getByRole('button', { name: '@Zorvi' }).tap()
  await talk.getByRole('textbox').pressSequentially(question)
  await talk.getByRole('button', { name: 'Send' }).tap()
}

/** Lifts a message. */
async function longPress(page: Page, message: Locator) {
  // Until it lies still.
  await message.click({ trial: true })
  const { x, y } = (await message.boundingBox())!
  const menu = page.locator('[data-route="/AnimatedScaleOverlay"]')
  await (await touchGestures(page)).longPress([x + 10, y + 10], menu)
}

test('a held message is copied, answered and liked; everybody sees who likes it', async ({
  page,
  browser,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const talk = await openConversation(page, 'ana@zorvi.test')
  const message = talk.getByText('Ok maybe four')
  const menu = page.locator('[data-route="/AnimatedScaleOverlay"]')

  await longPress(page, message)
  await menu.getByRole('button', { name: 'Copy' }).tap()
  await expect.poll(() => page.evaluate(() => navigator.clipboard.readText())).toBe('Ok maybe four')
  // The word of it lies over the newest message, unless it has gone by itself.
  const word = page.getByRole('status').getByText('Copied')
  await word.tap({ timeout: 5000 }).catch(() => {})

  await longPress(page, message)
  await menu.getByRole('button', { name: 'Quote' }).tap()
  await expect(message).toHaveCount(2)

  await longPress(page, message.first())
  await menu.getByRole('button', { name: 'love' }).tap()
  await expect(menu).toHaveCount(0)
  const faces = (talk: Locator) =>
    talk.locator('article', { hasText: 'Ok maybe four' }).getByText('1', { exact: true })
  await expect(faces(talk)).toBeVisible()

  const other = await browser.newPage()
  const otherTalk = await openConversation(other, 'ben@zorvi.test')
  await faces(otherTalk).click()
  await expect(other.locator('[data-route="/MessageLikeBottomDisplayWidget"]').getByText('Ana')).toBeVisible()
  await other.goBack()

  // Taken back by its sender, it leaves with the menu.
  await otherTalk.getByRole('textbox').fill('Wrong group')
  await otherTalk.getByRole('button', { name: 'Send' }).click()
  await longPress(page, talk.getByText('Wrong group'))
  await otherTalk.getByText('Wrong group').click({ button: 'right' })
  await other.getByRole('button', { name: 'Recall' }).click()
  await expect(menu).toHaveCount(0)
  await expect(talk.getByText('Wrong group')).toHaveCount(0)
  await other.close()
})

test('what the assistant finds, makes and is asked to remix opens from its card', async ({ page }) => {
  const talk = await openConversation(page, 'chloe@zorvi.test')

  await askAssistant(talk, 'search night trains')
  await talk.getByText('3 Sources').tap()
  await expect(page.getByText('Why night trains are back')).toBeVisible()
  await page.goBack()

  await askAssistant(talk, 'draw a lighthouse')
  await talk.getByRole('button', { name: 'A lighthouse' }).tap()
  await expect(page.locator('[data-route="/MediaPreviewDialog"] img').first()).toBeVisible()
  await page.goBack()

  await askAssistant(talk, 'filter Golden hour')
  await talk.getByText('Remix').tap()
  await expect(page.locator('[data-route="/ImagePickerPageOnlyFilters"]')).toBeVisible()
})

test('a picture of the assistant that is sent with another app can be seen there', async ({
  page,
  context,
}) => {
  await context.route('https://wa.me/**', (route) => route.fulfill({ body: 'theirs' }))
  const talk = await openConversation(page, 'ana@zorvi.test')
  await askAssistant(talk, 'draw a lighthouse')
  await longPress(page, talk.getByRole('button', { name: 'A lighthouse' }))
  await page.getByText('Forward').tap()
  const opening = context.waitForEvent('page')
  await page.getByText('WhatsApp').tap()
  const theirs = await opening
  expect(await theirs.evaluate(() => window.opener)).toBeNull()
  const said = new URL(theirs.url()).searchParams.get('text')!
  const picture = await page.request.get(said.replace('A lighthouse ', ''))
  expect(picture.headers()['content-type']).toBe('image/jpeg')
})

test('a long answer or message is cut, and “View all” shows the rest', async ({ page }) => {
  const talk = await openConversation(page, 'ana@zorvi.test')
  await askAssistant(talk, 'how do I cook dinner')
  const answer = talk.locator('article', { hasText: 'lemon butter pasta' })
  await answer.getByText('View all').tap()
  const whole = page.locator('[data-route="/ChatMessageDetail"]')
  await expect(whole.getByText('counts as a salad')).toBeVisible()
  await whole.getByText('counts as a salad').tap()
  await expect(whole).toHaveCount(0)

  // Held where it is taller than the room that is left, it can be read to its end.
  const { width, height } = page.viewportSize()!
  await page.setViewportSize({ width, height: 480 })
  await longPress(page, answer.getByText('lemon butter pasta'))
  const menu = page.locator('[data-route="/AnimatedScaleOverlay"]')
  const end = menu.getByText('View all')
  await expect(end).not.toBeInViewport()
  await (await touchGestures(page)).move([
    [200, 200],
    [200, 60],
  ])
  await expect(end).toBeInViewport()
  await page.goBack()
  await page.setViewportSize({ width, height })

  await talk.getByRole('textbox').fill(`Ben, ${'chop it all and '.repeat(40)}stir`)
  await talk.getByRole('button', { name: 'Send' }).tap()
  await talk.locator('article', { hasText: 'Ben, chop' }).getByText('View all').tap()
  await expect(whole.getByText('and stir')).toBeVisible()
  await page.goBack()

  await talk.getByRole('textbox').fill('Ten lines\n'.repeat(10))
  await talk.getByRole('button', { name: 'Send' }).tap()
  const fitting = talk.locator('article', { hasText: 'Ten lines' })
  await expect(fitting).toBeVisible()
  await expect(fitting.getByText('View all')).toHaveCount(0)
})
