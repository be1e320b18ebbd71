import { page } from '../core/navigator/page'

/**
 * What the referral centre is to do as soon as it is open. One that is open already does it when it is fired on the
 * event bus.
 */
export class InvitationCenterPageAction {
  static readonly showInvitationHistory = new InvitationCenterPageAction('showInvitationHistory')

  constructor(readonly name: string) {}
}

/** The user's invitation code, what it has earned, and where a friend's code is redeemed. */
export const invitationCenterPage = page<{ action?: InvitationCenterPageAction }>(
  '/InvitationCenterPage',
  async () => (await import('../membership/referrals/InvitationCenterPage')).InvitationCenterPage,
)
