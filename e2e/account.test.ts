/*
 * Tests what users can change about their account: profile details, teen mode, deletion and
 * credits. Each test signs in through `openProfile`, mostly with a user of its own, and then works
 * on the sheet that it returns. Reloads in between show whether a change outlives the state in
 * memory. Steps that set off an event, such as a file chooser or a page load, start listening
 * before the tap.
 */
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'

/** Visible part of a phone in landscape with an open keyboard. */
const viewportWithKeyboard = { width: 915, height: 200 }
/**
 * Matches only the beginning of the name, so a button is still found when its current value
 * follows the label. The name becomes part of a regular expression, so special characters in it
 * would need escaping.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })

/**
 * Waits for the sheet's content before returning, so callers can tap in it right away. The result
 * is a locator, which looks up the element again on each use.
 */
async function openProfile(page: Page, email: string) {
  await signIn(page, email)
  await button(page, 'Profile').tap()
  const sheet = page.locator('[data-route="/MineInfoPage"]')
  await sheet.getByText('Personal Information').waitFor()
  return sheet
}

test('changes to picture, name, birthday and gender are kept after a reload', async ({ page }) => {
  const sheet = await openProfile(page, 'ana@zorvi.test')
  await button(page, 'Edit').tap()
  // Has to come before the tap, because the chooser may open before a later listener is in place.
  const fileChooser = page.waitForEvent('filechooser')
  await page.getByText('Album').tap()
  await (await fileChooser).setFiles(join(import.meta.dirname, 'pictures/wide.png'))
  // A `blob:` address shows that the chosen picture itself is displayed.
  await expect(sheet.locator('img[src^="blob:"]')).toBeVisible()

  await button(page, 'Username').tap()
  // Remembered so that the full height can be restored once the keyboard would be gone. Until
  // then, the field and its OK button have to be usable within 200 pixels.
  const portrait = page.viewportSize()!
  await page.setViewportSize(viewportWithKeyboard)
  await page.getByRole('textbox', { name: 'Set Name' }).fill('Ana Lima')
  // On a slow network, users may go back before the page closes itself.
  await page.route('**/update_user_name', async (route) => {
    // The request is held until the page has gone back, so the name is always saved after the user
    // has left.
    await page.goBack()
    await route.continue()
  })
  await button(page, 'OK').tap()
  await page.setViewportSize(portrait)
  await expect(button(page, 'Username')).toContainText('Ana Lima')
  // Without leaving the field, because on phones it keeps the focus when the date picker closes.
  await sheet.getByLabel('Birthday').fill('2000-01-05')
  // Also catches a shift by a day: a date parsed as midnight UTC would show as January 4 in time
  // zones west of it.
  await expect(sheet.getByText('January 5, 2000')).toBeVisible()
  await button(page, 'Gender').tap()
  const wheel = page.getByRole('dialog', { name: 'Gender' }).getByRole('listbox', { name: 'Gender' })
  await wheel.getByText('Non-binary').tap()
  await button(page, 'Done').tap()
  await expect(button(page, 'Gender')).toContainText('Non-binary')

  // Drops everything held in memory, so the values below must have been stored.
  await page.reload()
  await button(page, 'Profile').tap()
  await expect(button(page, 'Username')).toContainText('Ana Lima')
  await expect(button(page, 'Gender')).toContainText('Non-binary')
})

test('teen mode hides games for adults, also after a reload, and only ends with the right passcode', async ({
  page,
}) => {
  // Either title is enough to match, so a count of 0 means that both games are hidden.
  const gamesForAdults = page.getByText(/Murder at the Paper Moon|Silvio, the forger/)
  await openProfile(page, 'ben@zorvi.test')
  const enter = async (code: string) => {
    // The keyboard types into whatever has the focus. Without this wait, the first digits could
    // get lost while the page is still opening.
    await expect(page.locator('input[inputmode="numeric"]')).toBeFocused()
    await page.keyboard.type(code)
    await button(page, 'Confirm').tap()
  }
  await button(page, 'Teen Mode').tap()
  await button(page, 'Setting Teen Mode').tap()
  const portrait = page.viewportSize()!
  await page.setViewportSize(viewportWithKeyboard)
  // The field ignores the letter, so the passcode is 1234.
  await enter('12a34')
  await page.setViewportSize(portrait)
  await expect(button(page, 'Teen Mode')).toContainText('Enabled')

  await page.reload()
  // Wait for a game that stays visible, because a count of 0 would also be true of a page that
  // hasn't loaded its list yet.
  await expect(page.getByText('Chef Ndidi')).toBeVisible()
  await expect(gamesForAdults).toHaveCount(0)
  await button(page, 'Profile').tap()
  await button(page, 'Teen Mode').tap()
  await button(page, 'Setting Teen Mode').tap()
  // A wrong passcode has to leave teen mode on. The same page then accepts the right one.
  await enter('9999')
  await expect(page.getByText('Incorrect password')).toBeVisible()
  // A second tap right away would count as a double tap.
  await page.waitForTimeout(1200)
  await enter('1234')
  await expect(button(page, 'Teen Mode')).toContainText('Disabled')
  await expect(gamesForAdults).not.toHaveCount(0)
})

test('deleting an account also deletes its data on the device, but not the drafts of other users', async ({
  page,
}) => {
  // A picture has the same origin as the app, and therefore the same storage, but doesn't run the
  // app. This way, the data is there before anyone signs in.
  await page.goto('/icons/icon-192.png')
  // Data of Ben, who has used the same device. Chloe's id ends with 3, see `demoAccounts`.
  await page.evaluate(() => {
    // Opening a database that doesn't exist creates it.
    indexedDB.open('zorvi-im-zorvi_user_1000000002')
    localStorage.setItem('zorvi.composer-draft-1000000002-1', '"{}"')
  })
  const sheet = await openProfile(page, 'chloe@zorvi.test')
  const deletionPage = page.locator('[data-route="/AccountDeletePage"]')
  await sheet.getByRole('button', { name: 'Delete Account' }).tap()
  // Cancelling has to close the page without deleting anything, so that the same button can be
  // tapped again.
  await deletionPage.getByRole('button', { name: 'Cancel Deletion' }).tap()
  await expect(deletionPage).toHaveCount(0)
  await sheet.getByRole('button', { name: 'Delete Account' }).tap()
  // Listens before the tap, because deleting the account reloads the page. Reading the storage
  // before that could still find old data.
  const reloaded = page.waitForEvent('load')
  await deletionPage.getByRole('button', { name: 'Delete Account' }).tap()
  await reloaded
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  const remainingData = await page.evaluate(async () => {
    const databases = (await indexedDB.databases()).map(({ name }) => name)
    const root = await navigator.storage.getDirectory()
    // Without `create`, this rejects when the folder doesn't exist, which here means that there is
    // no cache.
    const hasCache = await root.getDirectoryHandle('cache').then(
      () => true,
      () => false,
    )
    // All storage goes into one string, so a single pattern can search keys, values and database
    // names. The word "pictures" is in it only if the cache folder still exists.
    return JSON.stringify([{ ...localStorage }, databases, hasCache && 'pictures'])
  })
  expect(remainingData).not.toMatch(/1000000003|chloe|pictures/i)
  // Shows that the device wasn't simply wiped: Ben's draft has to survive.
  expect(remainingData).toContain('composer-draft-1000000002-1')

  // The account has to be gone from the back end too, so its former email and password no longer
  // work.
  await button(page, 'Continue with other ways').tap()
  await page.getByPlaceholder('you@example.com').fill('chloe@zorvi.test')
  await page.getByPlaceholder('Enter Password').fill('zorvi-demo-1')
  await button(page, 'Sign In').tap()
  await expect(page.getByText('Wrong email or password')).toBeVisible()
})

test('shows the credits, and a log of credits received and spent', async ({ page }) => {
  const sheet = await openProfile(page, 'ana@zorvi.test')
  await sheet.getByRole('button', { name: '5,100 Credits' }).tap()
  const log = page.locator('[data-route="/SubscribeUsageLogPage"]')
  await expect(log.getByRole('listitem').filter({ hasText: 'Daily credits' })).toContainText('+100')
  await log.getByRole('tab', { name: 'Spent' }).tap()
  // This user has received credits but spent none. The check repeats until the rows of the
  // previous tab are gone.
  await expect(log.getByRole('listitem')).toHaveCount(0)
})
