import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'

/** What the keyboard leaves of a phone on its side. */
const viewportWithKeyboard = { width: 915, height: 200 }
const button = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })

async function openProfile(page: Page, email: string) {
  await signIn(page, email)
  await button(page, 'Profile').tap()
  const sheet = page.locator('[data-route="/MineInfoPage"]')
  await sheet.getByText('Personal Information').waitFor()
  return sheet
}

test('a person changes picture, name, birthday and gender, and keeps them', async ({ page }) => {
  const sheet = await openProfile(page, 'ana@zorvi.test')
  await button(page, 'Edit').tap()
  const choosing = page.waitForEvent('filechooser')
  await page.getByText('Album').tap()
  await (await choosing).setFiles(join(import.meta.dirname, 'pictures/wide.png'))
  await expect(sheet.locator('img[src^="blob:"]')).toBeVisible()

  await button(page, 'Username').tap()
  const upright = page.viewportSize()!
  await page.setViewportSize(viewportWithKeyboard)
  await page.getByRole('textbox', { name: 'Set Name' }).fill('Ana Lima')
  // On a slow network, some don't wait for the page to close by itself.
  await page.route('**/update_user_name', async (route) => {
    await page.goBack()
    await route.continue()
  })
  await button(page, 'OK').tap()
  await page.setViewportSize(upright)
  await expect(button(page, 'Username')).toContainText('Ana Lima')
  // A phone's calendar closes and leaves the field in focus.
  await sheet.getByLabel('Birthday').fill('2000-01-05')
  await expect(sheet.getByText('January 5, 2000')).toBeVisible()
  await button(page, 'Gender').tap()
  const wheel = page.getByRole('dialog', { name: 'Gender' }).getByRole('listbox', { name: 'Gender' })
  await wheel.getByText('Non-binary').tap()
  await button(page, 'Done').tap()
  await expect(button(page, 'Gender')).toContainText('Non-binary')

  await page.reload()
  await button(page, 'Profile').tap()
  await expect(button(page, 'Username')).toContainText('Ana Lima')
  await expect(button(page, 'Gender')).toContainText('Non-binary')
})

test('teen mode hides games, after a restart too, and ends with its own passcode only', async ({ page }) => {
  const forAdults = page.getByText(/Murder at the Paper Moon|Silvio, the forger/)
  await openProfile(page, 'ben@zorvi.test')
  const enter = async (code: string) => {
    await expect(page.locator('input[inputmode="numeric"]')).toBeFocused()
    await page.keyboard.type(code)
    await button(page, 'Confirm').tap()
  }
  await button(page, 'Teen Mode').tap()
  await button(page, 'Setting Teen Mode').tap()
  const upright = page.viewportSize()!
  await page.setViewportSize(viewportWithKeyboard)
  await enter('12a34')
  await page.setViewportSize(upright)
  await expect(button(page, 'Teen Mode')).toContainText('Enabled')

  await page.reload()
  await expect(page.getByText('Chef Ndidi')).toBeVisible()
  await expect(forAdults).toHaveCount(0)
  await button(page, 'Profile').tap()
  await button(page, 'Teen Mode').tap()
  await button(page, 'Setting Teen Mode').tap()
  await enter('9999')
  await expect(page.getByText('Incorrect password')).toBeVisible()
  // Who taps again at once has tapped twice.
  await page.waitForTimeout(1200)
  await enter('1234')
  await expect(button(page, 'Teen Mode')).toContainText('Disabled')
  await expect(forAdults).not.toHaveCount(0)
})

test('a deleted account is gone, and with it what the phone knew, but for the drafts of others', async ({
  page,
}) => {
  await page.goto('/icons/icon-192.png')
  await page.evaluate(() => {
    indexedDB.open('zorvi-im-zorvi_user_1000000002')
    localStorage.setItem('zorvi.composer-draft-1000000002-1', '"{}"')
  })
  const sheet = await openProfile(page, 'chloe@zorvi.test')
  const removal = page.locator('[data-route="/AccountDeletePage"]')
  await sheet.getByRole('button', { name: 'Delete Account' }).tap()
  await removal.getByRole('button', { name: 'Cancel Deletion' }).tap()
  await expect(removal).toHaveCount(0)
  await sheet.getByRole('button', { name: 'Delete Account' }).tap()
  const newStart = page.waitForEvent('load')
  await removal.getByRole('button', { name: 'Delete Account' }).tap()
  await newStart
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  const kept = await page.evaluate(async () => {
    const databases = (await indexedDB.databases()).map(({ name }) => name)
    const root = await navigator.storage.getDirectory()
    const isCacheThere = await root.getDirectoryHandle('cache').then(
      () => true,
      () => false,
    )
    return JSON.stringify([{ ...localStorage }, databases, isCacheThere && 'pictures'])
  })
  expect(kept).not.toMatch(/1000000003|chloe|pictures/i)
  expect(kept).toContain('composer-draft-1000000002-1')

  await button(page, 'Continue with other ways').tap()
  await page.getByPlaceholder('you@example.com').fill('chloe@zorvi.test')
  await page.getByPlaceholder('Enter Password').fill('zorvi-demo-1')
  await button(page, 'Sign In').tap()
  await expect(page.getByText('Wrong email or password')).toBeVisible()
})

test('credits are counted, and the log says where they went', async ({ page }) => {
  const sheet = await openProfile(page, 'ana@zorvi.test')
  await sheet.getByRole('button', { name: '5,100 Credits' }).tap()
  const log = page.locator('[data-route="/SubscribeUsageLogPage"]')
  await expect(log.getByRole('listitem').filter({ hasText: 'Daily credits' })).toContainText('+100')
  await log.getByRole('tab', { name: 'Spent' }).tap()
  await expect(log.getByRole('listitem')).toHaveCount(0)
})
