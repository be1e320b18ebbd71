/*
 * Follows one invitation through the accounts of two people who are signed in at the same time.
 * Ana's code is read from her page, and Ben redeems it after running out of credits in a chat,
 * then tries the link of the same invitation. Ana's page is reloaded at the end, to compare her
 * balance and history with a single reward. Each step depends on the ones before.
 */
import { signIn } from './signIn'
import { expect, test } from './test'

test('redeeming a friend’s code gives credits to both, but only once', async ({
  page: ana,
  browser,
  contextOptions,
}) => {
  await signIn(ana)
  const anasReferrals = ana.locator('[data-route="/InvitationCenterPage"]')
  await ana.getByRole('button', { name: 'Profile' }).tap()
  await ana.getByRole('button', { name: 'Invite to get credits' }).tap()
  // The button's text starts with the code, so `AB2C3D Copy` gives `AB2C3D`.
  const code = (await anasReferrals.getByRole('button', { name: /^[A-Z2-9]{6} Copy/ }).innerText()).slice(
    0,
    6,
  )

  // A context of its own has separate storage, so signing in as Ben doesn't sign Ana out. It gets
  // the same options as Ana's.
  const ben = await (await browser.newContext(contextOptions)).newPage()
  await signIn(ben, 'ben@zorvi.test')
  await ben.getByText('Lisbon in May').first().tap()
  const chat = ben.locator('[data-route="/GroupChatMessagePage"]')
  await chat.getByRole('button', { name: '@Zorvi' }).tap()
  // This message is what makes the dialog about missing credits appear.
  await chat.getByRole('textbox').pressSequentially('limit credits')
  await chat.getByRole('button', { name: 'Send' }).tap()
  const creditsDialog = ben.locator('[data-route="/InsufficientCreditsDialog"]')
  await expect(creditsDialog.getByText('Estimated Cost120')).toBeVisible()
  await expect(creditsDialog.getByRole('button', { name: /Go Premium for .*\d/ })).toBeVisible()
  await creditsDialog.getByRole('button', { name: 'Invite To Earn Credits' }).tap()

  const bensReferrals = ben.locator('[data-route="/InvitationCenterPage"]')
  // `fill` replaces the previous text, so the second call doesn't append to the rejected code.
  const redeem = async (text: string) => {
    await ben.getByRole('textbox', { name: 'Invitation Code' }).fill(text)
    await ben.getByRole('button', { name: 'Confirm' }).tap()
  }
  const reward = bensReferrals.getByRole('button', { name: 'Referral Reward from a Friend' })
  await reward.tap()
  // Has six characters like a real code, so it can't be rejected for its length alone.
  await redeem('nobody')
  await expect(ben.getByText('Please enter a valid invitation code')).toBeVisible()
  await redeem(code)
  await expect(ben.getByText('50 have been credited')).toBeVisible()
  await expect(reward).toContainText('Claimed')
  await expect(reward).toBeDisabled()

  // The link of the same invitation gives no more credits, either. Waits from the start, because the toast disappears
  // after a few seconds.
  const toast = ben.getByText('Verification failed').waitFor()
  await ben.goto(`/referral/${code}`)
  await toast
  await expect(bensReferrals).toBeVisible()

  await ana.reload()
  await ana.getByRole('button', { name: 'Profile' }).tap()
  // Includes one reward of 50. If the link had counted as well, this would be 5,200.
  await expect(ana.getByRole('button', { name: /Credits/ }).first()).toContainText('5,150')
  await ana.getByRole('button', { name: 'Invite to get credits' }).tap()
  // The number and its label are separate texts without a space between them. The count stays at 1
  // although Ben used the invitation twice.
  await expect(anasReferrals.getByText('1Referrals')).toBeVisible()
  await anasReferrals.getByRole('button', { name: 'Invitation history' }).tap()
  const history = ana.locator('[data-route="/InvitationHistoryDialog"]')
  await expect(history.getByRole('listitem').filter({ hasText: 'Ben' })).toContainText('+50')
})
