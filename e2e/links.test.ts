/*
 * Opens the app through invitation and referral links, and checks that a link takes effect once
 * and leaves a sensible way back. Links are first read from the app as one user and then mostly
 * opened in the context of another. Each link has to survive what comes before its use, such as
 * signing in, but must not act again after a later reload.
 */
import type { Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { signIn } from './signIn'
import { expect, prepareAppForTests, test } from './test'

const screenOf = (page: Page, route: string) => page.locator(`[data-route="/${route}"]`)

/** Reads the group's invitation link from its settings. */
async function invitationLink(page: Page, group: string): Promise<string> {
  await page.getByText(group).first().click()
  await screenOf(page, 'GroupChatMessagePage').getByRole('button', { name: 'More', exact: true }).click()
  await screenOf(page, 'GroupSetPage').getByRole('button', { name: 'QR Code' }).click()
  const code = await screenOf(page, 'ShareGroupPage')
    .getByRole('button', { name: /^\w{8}$/ })
    .textContent()
  // A path is enough, because `goto` resolves it against the base URL of the context.
  return `/g/${code}`
}

test('an invitation link opens the group after signing in, but not again after a reload', async ({
  browser,
  page,
  demoBackend,
}) => {
  await signIn(page)
  const link = await invitationLink(page, 'Apt 4B')

  const friend = await (await browser.newContext({ baseURL: demoBackend.url })).newPage()
  // This context is created by hand, so the test adds the preparation itself. It runs on every
  // load, including the reloads below.
  await friend.addInitScript(prepareAppForTests)
  // The sender is Ana's id, see `demoAccounts`.
  await friend.goto(`${link}?sender=1000000001`)
  await friend.getByRole('button', { name: 'Continue with other ways' }).click()
  // The link also survives a reload during sign-in.
  await friend.reload()
  await friend.getByRole('button', { name: 'Continue with other ways' }).click()
  await friend.getByPlaceholder('you@example.com').fill('chloe@zorvi.test')
  await friend.getByPlaceholder('Enter Password').fill(demoPassword)
  await friend.getByRole('button', { name: 'Sign In' }).click()
  await friend.getByRole('button', { name: 'Join', exact: true }).click()
  await expect(screenOf(friend, 'GroupChatMessagePage')).toContainText('Apt 4B')

  await friend.goBack()
  await friend.reload()
  // Waits for the main page first. Right after a reload, the two checks for absence would pass
  // simply because nothing is there yet.
  await expect(screenOf(friend, 'MainTabPage')).toBeVisible()
  await expect(friend.getByRole('dialog')).toHaveCount(0)
  await expect(screenOf(friend, 'GroupChatMessagePage')).toHaveCount(0)
})

test('going back from a page that was opened by a link leads to the chats, even without a touch before', async ({
  page,
}) => {
  await signIn(page)
  const link = await invitationLink(page, 'Apt 4B')
  // The browser treats Escape like the phone's back button. Keeps the app from handling the key itself.
  await page.addInitScript(() =>
    addEventListener('keydown', (event) => event.stopImmediatePropagation(), true),
  )
  await page.goto(link)
  await expect(screenOf(page, 'GroupChatMessagePage')).toContainText('Apt 4B')
  await page.keyboard.press('Escape')
  // The link loaded the app directly, so there is no earlier page of the app to return to in this
  // load. The chats have to appear all the same.
  await expect(screenOf(page, 'GroupChatMessagePage')).toHaveCount(0)
  await expect(page.getByText('Run Club')).toBeVisible()
})

test('a friend’s referral link redeems their code and opens the referral page, but only once', async ({
  browser,
  page,
  demoBackend,
}) => {
  await signIn(page)
  await page.goto('/referral/')
  const link = screenOf(page, 'InvitationCenterPage').getByRole('button', { name: /\/referral\/\w+/ })
  // Takes the address out of the button's text, up to the six capitals or digits of the code, and
  // drops any label around it.
  const referralUrl = (await link.textContent())!.match(/http.*\/referral\/[A-Z0-9]{6}/)![0]

  const friend = await (await browser.newContext({ baseURL: demoBackend.url })).newPage()
  await signIn(friend, 'ben@zorvi.test')
  // Records the requests from before the link is opened, so the first redemption is included.
  const redemptions: string[] = []
  friend.on('request', (request) => {
    if (request.url().endsWith('/redeem')) redemptions.push(request.url())
  })
  // Waits from the start, because the toast disappears after a few seconds.
  const toast = friend.getByText('Referral reward points from a friend 50').waitFor()
  await friend.goto(referralUrl)
  await toast
  await expect(screenOf(friend, 'InvitationCenterPage')).toBeVisible()

  await friend.reload()
  await expect(screenOf(friend, 'MainTabPage')).toBeVisible()
  // A second redemption would come with a delay, and its absence can't be waited for. The pause
  // gives it time to happen.
  await friend.waitForTimeout(1000)
  await expect(screenOf(friend, 'InvitationCenterPage')).toHaveCount(0)
  // Covers both loads: one request from opening the link and none from the reload.
  expect(redemptions).toHaveLength(1)
})
