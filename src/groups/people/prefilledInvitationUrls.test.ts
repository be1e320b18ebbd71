// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { S } from '../../l10n/S'
import { prefilledInvitationUrls } from './prefilledInvitationUrls'

test.each([
  ['sms:123456&body=Hey', 'iPhones', true],
  ['sms:123456?body=Hey', 'other phones', false],
])('an invitation by SMS begins with %s on %s', async (start, _, isOnIPhone) => {
  // CSS.supports gives the same answer to every query here, and that answer is the only input that
  // differs between the rows: true leads to `&`, false to `?`.
  vi.stubGlobal('CSS', { supports: () => isOnIPhone })
  await S.load('en')
  signInTestUser('ana')
  expect(prefilledInvitationUrls.sms('123 456')).toContain(start)
})
