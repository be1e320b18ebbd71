import { fingersOn } from './fingers'
import { signIn } from './signIn'
import { expect, test } from './test'

test('a page is drawn aside from the left edge, and a reload begins at the first one', async ({ page }) => {
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).click()
  const open = async () => {
    await page.getByRole('button', { name: 'Sign Up' }).click()
    await expect(page.getByPlaceholder('Verification Code')).toBeVisible()
  }
  const register = page.locator('[data-route="/RegisterWidget"]')

  await open()
  await (await fingersOn(page)).move([
    [4, 300],
    [320, 310],
  ])
  await expect(register).toHaveCount(0)

  await open()
  await page.reload()
  await expect(page.getByRole('button', { name: 'Continue with other ways' })).toBeVisible()
  await expect(register).toHaveCount(0)
  expect(await page.evaluate(() => history.state?.depth ?? 0)).toBe(0)
})

test('a reload leads back into the conversation, and from there back leads home', async ({ page }) => {
  await signIn(page)
  await page.getByText('Flat 4B').first().tap()
  const conversation = page.locator('[data-route="/GroupChatMessagePage"]')
  await conversation.getByLabel('More', { exact: true }).tap()
  await expect(page.locator('[data-route="/GroupSetPage"]')).toBeVisible()
  await page.reload()
  await expect(conversation).toContainText('Say hello to Gerald')
  await expect(page.locator('[data-route="/GroupSetPage"]')).toHaveCount(0)

  await page.goBack()
  await expect(conversation).toHaveCount(0)
  await page.reload()
  await expect(page.getByText('Run Club')).toBeVisible()
  await expect(conversation).toHaveCount(0)
})
