import type { Page } from '@playwright/test'
import { signIn } from './signIn'
import { expect, test } from './test'

test.use({ serviceWorkers: 'block' })
test.slow()

async function openReferrals(page: Page, email: string) {
  await signIn(page, email)
  await page.getByRole('button', { name: 'Profile' }).tap()
  await page.getByRole('button', { name: 'Invite to get credits' }).tap()
  const center = page.locator('[data-route="/InvitationCenterPage"]')
  await expect(center.getByRole('button', { name: /^[A-Z2-9]{6} Copy/ })).toBeVisible()
  return center
}

test('a code brings credits to both friends, once', async ({ page: ana, browser, contextOptions }) => {
  const anas = await openReferrals(ana, 'ana@zorvi.test')
  const code = (await anas.getByRole('button', { name: /^[A-Z2-9]{6} Copy/ }).innerText()).slice(0, 6)

  const ben = await (await browser.newContext(contextOptions)).newPage()
  const bens = await openReferrals(ben, 'ben@zorvi.test')
  const redeem = async (text: string) => {
    await ben.getByRole('textbox', { name: 'Invitation Code' }).fill(text)
    await ben.getByRole('button', { name: 'Confirm' }).tap()
  }
  const reward = bens.getByRole('button', { name: 'Referral Reward from a Friend' })
  await reward.tap()
  await redeem('nobody')
  await expect(ben.getByText('Please enter a valid invitation code')).toBeVisible()
  await redeem(code)
  await expect(ben.getByText('50 have been credited')).toBeVisible()
  await expect(reward).toContainText('Claimed')
  await expect(reward).toBeDisabled()

  // Nor does the link of the same invitation bring more.
  await ben.goto(`/referral/${code}`)
  await expect(ben.getByText('Verification failed')).toBeVisible()
  await expect(bens).toBeVisible()

  await ana.reload()
  await ana.getByRole('button', { name: 'Profile' }).tap()
  await expect(ana.getByRole('button', { name: /Credits/ }).first()).toContainText('350')
  await ana.getByRole('button', { name: 'Invite to get credits' }).tap()
  await expect(anas.getByText('1Referrals')).toBeVisible()
  await anas.getByRole('button', { name: 'Invitation history' }).tap()
  const history = ana.locator('[data-route="/InvitationHistoryDialog"]')
  await expect(history.getByRole('listitem').filter({ hasText: 'Ben' })).toContainText('+50')
})
