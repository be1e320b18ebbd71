import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { GroupCreation } from '../../groups/GroupCreation'
import { S } from '../../l10n/S'
import type { UserShipModel } from '../../model/person/UserShipModel'
import { JumpUtils } from '../../routes/JumpUtils'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'

/** New contacts for whom creating a group failed. The next attempt only creates the group. */
const contactsWithoutGroup = new Map<string, { relationship: UserShipModel; newGroup: GroupCreation }>()
sessionLifecycle.onSignOut(() => contactsWithoutGroup.clear())

/**
 * Adds a user to the contacts and opens a new group with them. Existing contacts already share a group with the user.
 * Returns false, after an error message, if the user can try again.
 */
export async function addContactAndStartChat(userId: string): Promise<boolean> {
  const isStillHere = navigator.createStillHereCheck()
  const failedAttempt = contactsWithoutGroup.get(userId)
  const relationship =
    failedAttempt?.relationship ??
    (await locator.find(ContactPersonDatabaseController).addMutualContact(userId))
  if (!relationship) return false
  if (!showErrorUnlessNewContact(relationship)) return true
  const newGroup = failedAttempt?.newGroup ?? new GroupCreation()
  const group = await newGroup.createWithMembers([
    {
      registration_credential: relationship.targetUserRegistrationCredential,
      auth_type: relationship.targetUserAuthType,
    },
  ])
  if (!group) {
    newGroup.abandon()
    contactsWithoutGroup.set(userId, { relationship, newGroup })
    return false
  }
  contactsWithoutGroup.delete(userId)
  if (!isStillHere()) return true
  navigator.popToFirst()
  void JumpUtils.jumpToGroupChat(group)
  return true
}

/** Returns true if `addMutualContact` has added a new contact, not a deleted account or an existing contact. */
export function showErrorUnlessNewContact({ targetUserIsExist, isFriend }: UserShipModel): boolean {
  if (targetUserIsExist === false) showFailToast(S.current.thisAccountHasBeenDeactivated)
  else if (isFriend) showFailToast(S.current.youAreAlreadyFriends)
  else return true
  return false
}
