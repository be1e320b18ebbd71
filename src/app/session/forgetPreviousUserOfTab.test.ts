// @vitest-environment jsdom
import { expect, test } from 'vitest'
import { page } from '../../core/navigator/page'
import { consumePersistedProps, persistProps } from '../../core/navigator/persistProps'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { appLinks } from '../../platform/appLinks/appLinks'
import { openConversations } from '../../routes/openConversations'
import { forgetPreviousUserOfTab } from './forgetPreviousUserOfTab'

const reportPage = page<{ readTo: number }>('/Report', () => () => null)

test('the next user of a tab only gets the link that waits for a sign-in, the same user gets everything', () => {
  const referral = { link: 'https://a.test/referral/AB', told: 'Verification failed' }
  const report = { readTo: 7 }
  // Stands for one start of the app with this user signed in. The id has to be set first, because
  // forgetPreviousUserOfTab compares it with the one the tab has stored.
  const signIn = (id: string) => {
    signInTestUser(id)
    forgetPreviousUserOfTab()
    const { pendingLink, unredeemedReferral } = appLinks
    return [
      pendingLink,
      unredeemedReferral,
      consumePersistedProps(reportPage),
      openConversations.consumeInterrupted(),
    ]
  }
  const leaveThingsOpen = () => {
    appLinks.pendingLink = 'https://a.test/g/abc'
    appLinks.unredeemedReferral = referral
    persistProps(reportPage, report)
    sessionStorage.setItem('zorvi.openConversation', '5')
  }
  // Stores 'ana' as the tab's user. With no earlier id, nothing would be cleared later.
  signIn('ana')
  leaveThingsOpen()
  expect(signIn('ana')).toEqual(['https://a.test/g/abc', referral, report, { imGroupId: '5', isGame: false }])
  // Set again, so that the undefined values below come from the change of user and not from the
  // consuming reads just before.
  leaveThingsOpen()
  expect(signIn('chloe')).toEqual(['https://a.test/g/abc', undefined, undefined, undefined])
})
