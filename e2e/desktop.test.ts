import { signIn } from './signIn'
import { expect, test } from './test'

test.use({ isMobile: false, hasTouch: false, viewport: { width: 1200, height: 800 } })

test('the keyboard is enough to send messages, use the attachment menu, and open and close dialogs', async ({
  page,
}) => {
  await signIn(page)
  const home = page.locator('[data-route="/MainTabPage"]')
  const more = home.getByRole('button', { name: 'More', exact: true, includeHidden: true })
  await more.focus()
  await page.keyboard.press('Enter')
  const catalog = page.locator('[data-route="/GameCenter"]')
  await expect(catalog).toBeFocused()
  await expect(more).toBeHidden()
  await page.goBack()
  await expect(more).toBeFocused()

  const search = page.getByPlaceholder('Search Group')
  await search.press('Enter')
  await expect(search).toBeFocused()
  await page.getByText('Lisbon in May').first().click()
  const screen = page.locator('[data-route="/GroupChatMessagePage"]')
  const field = screen.getByRole('textbox')
  await expect(field).toBeFocused()
  await page.keyboard.type('first')
  await page.keyboard.press('Shift+Enter')
  await page.keyboard.type('second')
  await expect(field).toHaveValue('first\nsecond')
  await page.keyboard.press('Enter')
  await expect(field).toHaveValue('')
  await expect(screen.getByText('second')).toBeVisible()
  const add = screen.getByRole('button', { name: 'Add' })
  await add.focus()
  await page.keyboard.press('Enter')
  const plots = screen.getByRole('button', { name: 'Plots' })
  await expect(plots).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(add).toBeFocused()
  // The attachment menu closes when the catalog opens.
  await page.keyboard.press('Enter')
  await expect(plots).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(catalog).toBeFocused()
  await page.goBack()
  await expect(add).toBeFocused()
  await screen.getByText('second').click({ button: 'right' })
  await page.getByRole('dialog', { name: 'Message' }).getByText('Forward').click()
  await expect(page.getByRole('dialog', { name: 'Share' })).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page.goBack()
  const profile = page.getByRole('button', { name: 'Profile' })
  await profile.focus()
  await page.keyboard.press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  await expect(page.getByRole('button', { name: 'Create Group Chat' })).toHaveCount(0)
  // Until the content has loaded, Tab only moves between the dialog and the browser's own buttons.
  await dialog.getByRole('button', { name: 'Delete Account' }).waitFor()
  for (let step = 0; step < 12; step++) await page.keyboard.press('Tab')
  expect(await dialog.evaluate((element) => element.contains(document.activeElement))).toBe(true)
  await page.keyboard.press('Escape')
  // Without waiting for the dialog to disappear: a view that is closing must not take the focus.
  expect(await profile.evaluate((button) => button === document.activeElement)).toBe(true)
  await expect(dialog).toHaveCount(0)
  await expect(profile).toBeFocused()
})

test('shows emoji in color on machines without an emoji font', async ({ page }) => {
  await page.goto('/')
  const isInColor = () =>
    page.evaluate(() => {
      const context = new OffscreenCanvas(32, 32).getContext('2d')!
      context.font = `24px ${getComputedStyle(document.body).fontFamily}`
      context.fillText('🍲', 0, 24)
      return context.getImageData(0, 0, 32, 32).data.some((value, i) => i % 4 !== 3 && value > 0)
    })
  await expect.poll(isInColor).toBe(true)
})
