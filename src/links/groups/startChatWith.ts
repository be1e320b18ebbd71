import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { GroupCreation } from '../../groups/GroupCreation'
import { S } from '../../l10n/S'
import type { UserShipModel } from '../../model/person/UserShipModel'
import { JumpUtils } from '../../routes/JumpUtils'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'

/** New contacts with whom there could be no group yet: the next attempt only makes that. */
const contactsWithoutGroup = new Map<string, { ship: UserShipModel; newGroup: GroupCreation }>()
session.onSignOut(() => contactsWithoutGroup.clear())

/**
 * Makes somebody a contact, and opens a new group with them. Who is one already is in a group with the user. False when
 * that fails and may be tried again; the user has been told why.
 */
export async function startChatWith(userId: string): Promise<boolean> {
  const isAwaited = navigator.createStillHereCheck()
  const failed = contactsWithoutGroup.get(userId)
  const ship = failed?.ship ?? (await locator.find(ContactPersonDatabaseController).addMutualContact(userId))
  if (!ship) return false
  if (!isNewFriend(ship)) return true
  const newGroup = failed?.newGroup ?? new GroupCreation()
  const group = await newGroup.createWithMembers([
    {
      registration_credential: ship.targetUserRegistrationCredential,
      auth_type: ship.targetUserAuthType,
    },
  ])
  if (!group) {
    newGroup.abandon()
    contactsWithoutGroup.set(userId, { ship, newGroup })
    return false
  }
  contactsWithoutGroup.delete(userId)
  if (!isAwaited()) return true
  navigator.popToFirst()
  void JumpUtils.jumpToGroupChat(group)
  return true
}

/** After `befriend`. Tells the user when there is nobody behind the account, or when nothing has changed. */
export function isNewFriend({ targetUserIsExist, isFriend }: UserShipModel): boolean {
  if (targetUserIsExist === false) showFailToast(S.current.thisAccountHasBeenDeactivated)
  else if (isFriend) showFailToast(S.current.youAreAlreadyFriends)
  else return true
  return false
}
