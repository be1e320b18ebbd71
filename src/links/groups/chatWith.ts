import { JumpUtils } from '../../chat/JumpUtils'
import { showFailToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { ContactPersonDatabaseController } from '../../groups/ContactPersonDatabaseController'
import { createGroupWith } from '../../groups/createGroup'
import { S } from '../../l10n/S'

/** Makes somebody a contact, and opens a new group with them. Who is one already is in a group with the user. */
export async function chatWith(userId: string): Promise<void> {
  const ship = await locator.find(ContactPersonDatabaseController).befriend(userId)
  if (!ship) return
  if (ship.targetUserIsExist === false) return showFailToast(S.current.thisAccountHasBeenDeactivated)
  if (ship.isFriend) return showFailToast(S.current.youAreAlreadyFriends)
  const group = await createGroupWith([
    {
      registration_credential: ship.targetUserRegistrationCredential,
      auth_type: ship.targetUserAuthType,
    },
  ])
  if (!group) return
  navigator.popToFirst()
  void JumpUtils.jumpToGroupChat(group)
}
