import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { NewGroup } from '../../groups/createGroup'
import { S } from '../../l10n/S'
import type { UserShipModel } from '../../model/person/UserShipModel'
import { JumpUtils } from '../../routes/JumpUtils'
import { ContactPersonDatabaseController } from '../../user/ContactPersonDatabaseController'

/** New contacts with whom there could be no group yet: the next attempt only makes that. */
const withoutGroup = new Map<string, { ship: UserShipModel; newGroup: NewGroup }>()
session.onRelease(() => withoutGroup.clear())

/**
 * Makes somebody a contact, and opens a new group with them. Who is one already is in a group with the user. False when
 * that fails and may be tried again; the user has been told why.
 */
export async function chatWith(userId: string): Promise<boolean> {
  const isAwaited = navigator.awaitHere()
  const failed = withoutGroup.get(userId)
  const ship = failed?.ship ?? (await locator.find(ContactPersonDatabaseController).befriend(userId))
  if (!ship) return false
  if (!isNewFriend(ship)) return true
  const newGroup = failed?.newGroup ?? new NewGroup()
  const group = await newGroup.startWith([
    {
      registration_credential: ship.targetUserRegistrationCredential,
      auth_type: ship.targetUserAuthType,
    },
  ])
  if (!group) {
    newGroup.abandon()
    withoutGroup.set(userId, { ship, newGroup })
    return false
  }
  withoutGroup.delete(userId)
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
