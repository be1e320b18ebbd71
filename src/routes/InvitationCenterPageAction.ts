/**
 * Something that the referral page does as soon as it is open. If it is already open, fire the action on the event bus
 * instead.
 */
export class InvitationCenterPageAction {
  static readonly showInvitationHistory = new InvitationCenterPageAction('showInvitationHistory')

  constructor(readonly name: string) {}
}
