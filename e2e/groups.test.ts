/*
 * Follows changes to groups across the screens of several members. The first test is one long
 * story in which each step needs the one before: Ana creates a group, Dana signs up through its
 * link, and then names and members change. Pages stay open on a conversation or its settings
 * throughout, so most checks show that a change arrives there without a reload. The second test
 * needs one user and changes the assistant's tone.
 */
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'

const screenOf = (page: Page, route: string) => page.locator(`[data-route="/${route}"]`)
const conversation = (page: Page) => screenOf(page, 'GroupChatMessagePage')

/**
 * Expects the conversation to be open. The returned locator stays usable later, because it is
 * looked up again on each use.
 */
async function openSettings(page: Page) {
  await conversation(page).getByRole('button', { name: 'More', exact: true }).click()
  return screenOf(page, 'GroupSetPage')
}

test('creating a group, joining it, renaming it and removing a member shows for all members', async ({
  browser,
  demoBackend,
}) => {
  // Three separate sessions. Dana isn't signed in below, because she has no account yet.
  const [ana, ben, dana] = (await Promise.all(
    [1, 2, 3].map(async () => (await browser.newContext({ baseURL: demoBackend.url })).newPage()),
  )) as [Page, Page, Page]
  await Promise.all([signIn(ana), signIn(ben, 'ben@zorvi.test')])

  await ana.getByRole('button', { name: 'Create Group Chat' }).click()
  await ana.getByRole('checkbox', { name: /Ben/ }).click()
  await ana.getByRole('button', { name: 'Done(1)' }).click()
  // The 3 counts the assistant too, which is a member of the group.
  await expect(conversation(ana)).toContainText('Ana, Ben (3)')
  await ben.getByText('Ana, Ben').first().click()

  const settings = await openSettings(ana)
  await settings.getByRole('button', { name: 'QR Code' }).click()
  // The button's label is the code itself, eight word characters long.
  const code = await screenOf(ana, 'ShareGroupPage')
    .getByRole('button', { name: /^\w{8}$/ })
    .textContent()

  // A new user opens the invitation link, signs up and joins the group. The sender is Ana's id, see `demoAccounts`.
  await dana.goto(`/g/${code}?sender=1000000001`)
  await dana.getByRole('button', { name: 'Continue with other ways' }).click()
  await dana.getByRole('button', { name: 'Sign Up' }).click()
  const form = screenOf(dana, 'RegisterWidget')
  await form.getByPlaceholder('you@example.com').fill('dana@zorvi.test')
  await form.getByPlaceholder('Enter Password').fill('secret-12')
  await form.getByRole('button', { name: 'Send' }).click()
  // The code is created after the request arrives, so this polls until there is a digit before the
  // next line reads it.
  await expect.poll(() => demoBackend.verificationCode('dana@zorvi.test')).toMatch(/\d/)
  await form.getByPlaceholder('Verification Code').fill(await demoBackend.verificationCode('dana@zorvi.test'))
  await form.getByRole('button', { name: 'Sign In' }).click()
  await dana.getByRole('button', { name: 'Join', exact: true }).click()
  await expect(conversation(dana)).toContainText('Ana, Ben, dana (4)')

  // Changes by one member show for all others, on any page.
  await ana.goBack()
  // Ana's settings were open before Dana joined, so the new member has to appear by itself.
  await expect(settings.getByRole('button', { name: 'dana', exact: true })).toBeVisible()
  await settings.getByRole('button', { name: 'Group Name' }).click()
  await ana.getByPlaceholder('Enter group name').fill('Picnic 👨‍👩‍👧‍👦')
  await ana.getByRole('button', { name: 'OK', exact: true }).click()
  // The emoji is several characters joined into one, so this also checks that none of them gets
  // lost on the way.
  for (const page of [ben, dana]) await expect(conversation(page)).toContainText('Picnic 👨‍👩‍👧‍👦 (4)')

  const danasSettings = await openSettings(dana)
  // Dana renames the assistant, and the new nickname has to show in Ana's settings.
  await danasSettings.getByRole('button', { name: 'Zorvi', exact: true }).click()
  await dana.getByPlaceholder('Nickname').fill('Captain')
  await dana.getByRole('button', { name: 'OK', exact: true }).click()
  await expect(settings.getByRole('button', { name: 'Captain', exact: true })).toBeVisible()

  // Removal also closes a conversation that was restored after a reload.
  await ben.reload()
  await expect(conversation(ben)).toContainText('Picnic')
  await settings.getByRole('button', { name: 'Remove', exact: true }).click()
  // Opens the confirmation for the first member in the list, who is Ben. Nothing is removed until
  // the dialog is confirmed.
  await screenOf(ana, 'ManageMemberPage').getByRole('button', { name: 'Remove', exact: true }).first().click()
  // Waits from the start, because the toast disappears after a few seconds.
  const toast = ben.getByText('You have been removed from the group chat.').waitFor()
  await ana.getByRole('dialog').getByRole('button', { name: 'Remove' }).click()
  await toast
  await expect(conversation(ben)).toHaveCount(0)
  // Dana's settings are still open and have to drop Ben as well.
  await expect(danasSettings.getByRole('button', { name: 'Ben', exact: true })).toHaveCount(0)
})

test('the assistant’s profile in a conversation shows its personality and can change it', async ({
  page,
}) => {
  await signIn(page)
  await page.getByText('Lisbon in May').first().click()
  await conversation(page).getByRole('button', { name: 'Zorvi', exact: true }).first().click()
  await screenOf(page, 'PersonInfoPage').getByRole('button', { name: 'Tone' }).click()
  await page.getByRole('button', { name: 'Calm' }).click()
  // Reads the choice back from the profile, where the button shows the current tone.
  await expect(screenOf(page, 'PersonInfoPage').getByRole('button', { name: 'Tone' })).toContainText('Calm')
})
