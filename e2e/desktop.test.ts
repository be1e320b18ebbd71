import { signIn } from './signIn'
import { expect, test } from './test'

test.use({ isMobile: false, hasTouch: false, viewport: { width: 1200, height: 800 } })

test('at a desk the keyboard suffices: write, send, open a dialog and close it', async ({ page }) => {
  await signIn(page)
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

  await page.goBack()
  await page.getByRole('button', { name: 'Profile' }).focus()
  await page.keyboard.press('Enter')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeFocused()
  for (let step = 0; step < 12; step++) await page.keyboard.press('Tab')
  expect(await dialog.evaluate((element) => element.contains(document.activeElement))).toBe(true)
  await page.keyboard.press('Escape')
  await expect(dialog).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Profile' })).toBeFocused()
})
