/**
 * What the referral centre is to do as soon as it is open. One that is open already does it when it is fired on the
 * event bus.
 */
export class InvitationCenterPageAction {
  static readonly showInvitationHistory = new InvitationCenterPageAction('showInvitationHistory')

  constructor(readonly name: string) {}
}
