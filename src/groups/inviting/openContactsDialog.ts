/*
 * Pushes a confirmation dialog about contacts access straight onto the navigator, as a route
 * described in place. Confirming closes the dialog and lets InvitePeopleLogic pick contacts, store
 * them and reload the list.
 */
import { createElement } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { CommonConfirmationLeftDialog } from '../../ui/dialogs/CommonConfirmationLeftDialog'
import type { InvitePeopleLogic } from './InvitePeopleLogic'

/** Tells what the phone book is good for here, before the phone asks for it. */
export function openContactsDialog(logic: InvitePeopleLogic): void {
  void navigator.push({
    name: '/ContactsDialog',
    kind: 'dialog',
    isDismissible: false,
    // Uses createElement because a .ts file can't contain JSX.
    render: () =>
      createElement(CommonConfirmationLeftDialog, {
        title: S.current.enableContactsAccess,
        content:
          S.current
            .afterEnablingYouCan1quicklyFindContactsWhoAreAlreadyUsingTheApp2inviteFriendsAndCreateGroupChatsWithOneTap,
        note: S.current
          .noteYourContactsWillBeEncryptedAndStoredOnlyOnOurServersUsedSolelyForFriendDiscoveryAndInvitationsAndWillNeverBeSharedExternallyYouMayAlsoChooseToDenyAccessAndEnableItLaterInSettings,
        cancelText: S.current.cancel,
        confirmText: S.current.confirm,
        onCancel: () => {
          logic.declineContacts()
          navigator.pop()
        },
        // The dialog is popped before the picker starts. Both happen synchronously within the tap,
        // since picking contacts requires a user gesture.
        onConfirm: () => {
          navigator.pop()
          void logic.pickContacts()
        },
      }),
  })
}
