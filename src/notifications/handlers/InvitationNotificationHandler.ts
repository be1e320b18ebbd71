/*
 * Turns a tap on an invitation notice into navigation: it opens the referral page, or, if that
 * page is current already, sends the action over the event bus instead of opening it twice.
 */
import { eventBus } from '../../core/EventBus'
import { locator } from '../../core/ServiceLocator'
import { InvitationCenterLogic } from '../../membership/InvitationCenterLogic'
import type { PushMessage } from '../../platform/notifications/PushMessage'
import { InvitationCenterPageAction } from '../../routes/InvitationCenterPageAction'
import { referralPage } from '../../routes/pages'
import { BaseNotificationHandler, isCurrentPage } from './BaseNotificationHandler'

/** A friend has used the user's invitation, or there is a new invitation code. */
export class InvitationNotificationHandler extends BaseNotificationHandler {
  override handleNotificationClick({ data }: PushMessage): void {
    // False for `new_invitation_code`, so the page then opens without an action, or nothing
    // happens if it is current.
    const action = data.type === 'invitation_reward' && InvitationCenterPageAction.showInvitationHistory
    if (!isCurrentPage(referralPage)) void referralPage.open(action ? { action } : {})
    else if (action) {
      eventBus.fire(action)
      void locator.maybeFind(InvitationCenterLogic)?.requestInvitationData()
    }
  }
}
