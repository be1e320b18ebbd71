/*
 * Opens a confirmation dialog and passes the answer on to InvitePeopleLogic. Either button closes
 * the dialog first or last, but also leads to a stored answer, after which the page stops opening
 * it by itself.
 */
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { CommonConfirmationLeftDialog } from '../../ui/dialogs/CommonConfirmationLeftDialog'
import type { InvitePeopleLogic } from './InvitePeopleLogic'

/**
 * Not dismissible, so that the user answers with one of the two buttons.
 */
const contactsAccessDialog = page('/ContactsDialog', () => CommonConfirmationLeftDialog, {
  kind: 'dialog',
  isDismissible: false,
})

/** Explains why the app asks for contacts, before the browser's contact picker opens. */
export function openContactsAccessDialog(logic: InvitePeopleLogic): void {
  void contactsAccessDialog.open({
    title: S.current.enableContactsAccess,
    content:
      S.current
        .afterEnablingYouCan1quicklyFindContactsWhoAreAlreadyUsingTheApp2inviteFriendsAndCreateGroupChatsWithOneTap,
    note: S.current
      .noteYourContactsWillBeEncryptedAndStoredOnlyOnOurServersUsedSolelyForFriendDiscoveryAndInvitationsAndWillNeverBeSharedExternallyYouMayAlsoChooseToDenyAccessAndEnableItLaterInSettings,
    cancelText: S.current.cancel,
    confirmText: S.current.confirm,
    onCancel: () => {
      logic.declineContactsAccess()
      navigator.pop()
    },
    // The picker requires a user gesture, so pickContacts is called directly within the tap, with
    // nothing awaited before it.
    onConfirm: () => {
      navigator.pop()
      void logic.pickContacts()
    },
  })
}
