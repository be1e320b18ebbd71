import { signIn } from './signIn'
import { expect, test } from './test'

test('who runs out of credits gets some by a friend’s code, once; so does the friend', async ({
  page: ana,
  browser,
  contextOptions,
}) => {
  await signIn(ana)
  const anas = ana.locator('[data-route="/InvitationCenterPage"]')
  await ana.getByRole('button', { name: 'Profile' }).tap()
  await ana.getByRole('button', { name: 'Invite to get credits' }).tap()
  const code = (await anas.getByRole('button', { name: /^[A-Z2-9]{6} Copy/ }).innerText()).slice(0, 6)

  const ben = await (await browser.newContext(contextOptions)).newPage()
  await signIn(ben, 'ben@zorvi.test')
  await ben.getByText('Lisbon in May').first().tap()
  const talk = ben.locator('[data-route="/GroupChatMessagePage"]')
  await talk.getByRole('button', { name: '@Zorvi' }).tap()
  await talk.getByRole('textbox').pressSequentially('limit credits')
  await talk.getByRole('button', { name: 'Send' }).tap()
  const shortage = ben.locator('[data-route="/InsufficientCreditsDialog"]')
  await expect(shortage.getByText('Estimated Cost120')).toBeVisible()
  await expect(shortage.getByRole('button', { name: /Go Premium for .*\d/ })).toBeVisible()
  await shortage.getByRole('button', { name: 'Invite To Earn Credits' }).tap()

  const bens = ben.locator('[data-route="/InvitationCenterPage"]')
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
  // It says so for some seconds only.
  const failure = ben.getByText('Verification failed').waitFor()
  await ben.goto(`/referral/${code}`)
  await failure
  await expect(bens).toBeVisible()

  await ana.reload()
  await ana.getByRole('button', { name: 'Profile' }).tap()
  await expect(ana.getByRole('button', { name: /Credits/ }).first()).toContainText('5,150')
  await ana.getByRole('button', { name: 'Invite to get credits' }).tap()
  await expect(anas.getByText('1Referrals')).toBeVisible()
  await anas.getByRole('button', { name: 'Invitation history' }).tap()
  const history = ana.locator('[data-route="/InvitationHistoryDialog"]')
  await expect(history.getByRole('listitem').filter({ hasText: 'Ben' })).toContainText('+50')
})
