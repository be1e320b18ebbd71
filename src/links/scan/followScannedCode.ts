/*
 * Decides what a scanned code leads to and which pages close for it. Unrecognized text gets its
 * own page, invitations open a group, and users become contacts or chat partners. The scanner is
 * closed by its page object rather than by popping whatever is on top.
 */
import { currentUserId } from '../../core/currentUserId'
import { Global } from '../../core/environment/Global'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { openInvitedGroup } from '../../groups/openInvitedGroup'
import { S } from '../../l10n/S'
import { ScanResultUtil } from '../../model/link/ScanResultUtil'
import { addContactPage, qrCodeScanPage } from '../../routes/pages'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'
import { addContactAndStartChat, showErrorUnlessNewContact } from '../groups/addContactAndStartChat'
import { unrecognizedScanPage } from '../pages'

/** Handles a scanned code. Resolves when the scanner can continue, if it's still open. */
export async function followScannedCode(text: string, isFromContacts: boolean): Promise<void> {
  // Text without the app's base URL is classified as unknown even if its path looks familiar, such
  // as /g/abc. The result page still receives the original text.
  const isOurs = text.includes(Global.globalBaseUrl)
  const { type, shareCode } = ScanResultUtil.getScanResult(isOurs ? text : '')
  if (type === 'unknown') return unrecognizedScanPage.open({ text })
  if (type !== 'userInfoShare') {
    qrCodeScanPage.close()
    return openInvitedGroup({ kind: type, code: shareCode, isScanned: true })
  }
  if (shareCode === currentUserId()) {
    qrCodeScanPage.close()
    return showSuccessToast(S.current.thisIsYourOwnQrCode)
  }
  if (isFromContacts) return LoadingUtil.showWhile(addContact(shareCode))
  // A falsy result leaves the scanner open for another attempt.
  if (await LoadingUtil.showWhile(addContactAndStartChat(shareCode))) qrCodeScanPage.close()
}

/** Adds a user to the contacts, and closes the scanner and the page that searches for contacts. */
async function addContact(userId: string): Promise<void> {
  // If this yields nothing, both pages stay open and no success is reported.
  const relationship = await locator.find(ContactPersonDatabaseController).addMutualContact(userId)
  if (!relationship) return
  qrCodeScanPage.close()
  const isNew = showErrorUnlessNewContact(relationship)
  // The search page closes in either case, but it returns an id only for a new contact. An
  // existing friend or a deactivated account gives undefined, after showErrorUnlessNewContact has
  // dealt with the message.
  addContactPage.close(isNew ? { user_id: userId } : undefined)
  if (isNew) showSuccessToast(S.current.friendAdded)
}
