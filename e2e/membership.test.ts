/*
 * Drives subscriptions end to end, from the plans page through the test store, which runs in an
 * iframe inside a dialog, to the credit balance shown afterwards. `buy` needs the plans page to be
 * open already and returns once the store's button is tapped, so the tests wait for the outcome
 * themselves. They interrupt a purchase at its verification request, which they either abort or
 * leave unanswered.
 */
import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'

const verificationUrl = '**/api/android/membership/verify-purchase'

async function openPlans(page: Page) {
  await page.getByRole('button', { name: 'Profile' }).tap()
  await page.getByRole('button', { name: 'Upgrade Plan' }).tap()
  // Skips an element marked as leaving, because Playwright refuses to act on a locator that
  // matches two elements.
  return page.locator('[data-route="/SubscribeMemberPage"]:not([data-leaving])')
}

async function buy(page: Page, name: string, card = 'always approves') {
  const plans = page.locator('[data-route="/SubscribeMemberPage"]:not([data-leaving])')
  await plans.getByRole('tab', { name }).tap()
  await plans.getByRole('button', { name: `Upgrade to ${name}` }).tap()
  const store = page.frameLocator('dialog iframe')
  await expect(store.getByText('This is a test store')).toBeVisible()
  await store.getByLabel(card).check()
  await store.getByRole('button', { name: 'Subscribe' }).tap()
}

test('an interrupted purchase can be restored, an upgrade completes after a restart, and a canceled plan ends', async ({
  page,
}) => {
  await signIn(page, 'ben@zorvi.test')
  const plans = await openPlans(page)
  await expect(plans.getByText('6,000 credits every month')).toBeVisible()

  await page.route(verificationUrl, (route) => route.abort())
  await buy(page, 'Basic')
  await expect(page.getByText('please restore your subscription')).toBeVisible()
  // Has to come before the tap on Restore, or a new verification request would be aborted as well.
  await page.unroute(verificationUrl)
  await plans.getByRole('button', { name: 'Restore' }).tap()
  await expect(page.getByText('Subscription restored successfully.')).toBeVisible()
  await expect(page.getByText('Subscription Successful!')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: '6,600 Credits' })).toBeVisible()

  // The app is closed after the payment, before the back end has verified the purchase.
  await page.getByRole('button', { name: 'Upgrade Plan' }).tap()
  // Starts to wait before the purchase, because a request sent earlier than this call would be
  // missed.
  const verificationRequest = page.waitForRequest(verificationUrl)
  // The handler never answers, so the request hangs instead of failing. With `times: 1`, a
  // verification after the restart gets through.
  await page.route(verificationUrl, () => {}, { times: 1 })
  await buy(page, 'Plus')
  await verificationRequest
  await page.goto('/')
  // The app checks for unfinished purchases when it is idle.
  await expect(page.getByText('Subscription Successful!')).toBeVisible({ timeout: 30_000 })
  await page.getByRole('button', { name: 'Profile' }).tap()
  // 4,500 more than the 6,600 after the first purchase.
  await expect(page.getByRole('button', { name: '11,100 Credits' })).toBeVisible()

  // A page of the same context shares the app's cookies and storage.
  const store = await page.context().newPage()
  await store.goto('/dev/store')
  await store.getByRole('button', { name: 'Cancel' }).tap()
  await expect(store.getByText('ends on')).toBeVisible()
  await store.getByRole('button', { name: 'Skip ahead a month' }).tap()
  await expect(store.getByText('No subscriptions yet.')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: 'Go Premium' })).toBeVisible()
})

test('a declined card buys nothing, and neither does leaving the store', async ({ page }) => {
  await signIn(page, 'chloe@zorvi.test')
  const plans = await openPlans(page)
  await buy(page, 'Plus', 'always declines')
  const store = page.frameLocator('dialog iframe')
  await expect(store.getByText('This card was declined')).toBeVisible()
  await store.getByRole('button', { name: 'Cancel' }).tap()
  await expect(plans.getByRole('button', { name: 'Upgrade to Plus' })).toBeEnabled()
  // Going back only closes the store, and not the page below.
  await plans.getByRole('button', { name: 'Upgrade to Plus' }).tap()
  await expect(store.getByText('This is a test store')).toBeVisible()
  // The first step back has to remove the dialog and leave the plans usable. The second one below
  // then leaves the plans page.
  await page.goBack()
  await expect(page.locator('dialog')).toHaveCount(0)
  await expect(plans.getByRole('button', { name: 'Upgrade to Plus' })).toBeEnabled()
  await page.goBack()
  await expect(page.getByRole('button', { name: '5,100 Credits' })).toBeVisible()
})
