/*
 * Sorts a scanned text by its link type and acts on it. Text of an unknown type is shown in a
 * dialog, invitations replace the scanner, and a user is either added as a contact or taken to a
 * chat, depending on where the scan began. The returned promise matters to the caller, which stays
 * busy until it settles.
 */
import { currentUserId } from '../../core/currentUserId'
import { showCopiedSuccessToast, showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { locator } from '../../core/ServiceLocator'
import { ContactPersonDatabaseController } from '../../groups/ContactPersonDatabaseController'
import { followInvitation } from '../../groups/followInvitation'
import { S } from '../../l10n/S'
import { clipboard } from '../../platform/clipboard/clipboard'
import { CommonSingleConfirmDialog } from '../../ui/dialogs/CommonSingleConfirmDialog'
import { chatWith } from '../groups/chatWith'
import { ScanResultUtil } from '../ScanResultUtil'

/** Goes where a scanned code leads; resolves when the scanner may look for the next one. */
export async function followScan(text: string, isFromContacts: boolean): Promise<void> {
  const { type, shareCode } = ScanResultUtil.getScanResult(text)
  if (type === 'unknown') return showText(text)
  // Remembered while the scanner is on top, so that exactly this page is removed later. Removing
  // it before the invitation is followed keeps it from staying underneath what opens next.
  const scanner = navigator.top!
  if (type !== 'userInfoShare') {
    navigator.remove(scanner)
    return followInvitation({ kind: type, code: shareCode })
  }
  // Checked before the contact branches, so that users don't send a request to befriend
  // themselves.
  if (shareCode === currentUserId()) {
    navigator.remove(scanner)
    return showSuccessToast(S.current.thisIsYourOwnQrCode)
  }
  if (isFromContacts) await addContact(shareCode)
  else await chatWith(shareCode)
}

/** The scanner closes, and with it the page that looks for contacts. */
async function addContact(userId: string): Promise<void> {
  // Without a result the scanner stays open, and the code can be scanned again.
  const ship = await locator.find(ContactPersonDatabaseController).befriend(userId)
  if (!ship) return
  // Relies on the scanner being on top, with the contact search below it. This pop takes the
  // scanner away; the second one, for a new friend, returns the user's id from the search. For a
  // deactivated account or an existing friend the search stays open.
  navigator.pop()
  if (ship.targetUserIsExist === false) return showFailToast(S.current.thisAccountHasBeenDeactivated)
  if (ship.isFriend) return showFailToast(S.current.youAreAlreadyFriends)
  navigator.pop({ user_id: userId })
  showSuccessToast(S.current.friendAdded)
}

const scanResult = page('/QrcodeScanResultPage', () => CommonSingleConfirmDialog, { kind: 'dialog' })

/**
 * Resolves when the dialog closes. Copying pops it first, so scanning may resume before the
 * clipboard has been written.
 */
function showText(text: string): Promise<void> {
  const copy = async () => {
    navigator.pop()
    if (await clipboard.write(text)) showCopiedSuccessToast(S.current.copied)
  }
  return scanResult.open({
    title: S.current.scanResults,
    content: text,
    buttonText: S.current.copy,
    onConfirm: () => void copy(),
  })
}
