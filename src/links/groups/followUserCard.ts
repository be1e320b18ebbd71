/*
 * Asks in a dialog whether the user wants to chat with the owner of a link, and then opens a group
 * chat. The group is either the one that the link names or a new one from `groupWith`, whose
 * requests are only sent after the user has confirmed. If a step yields no group, the user stays
 * where they are.
 */
import { createElement } from 'react'
import { JumpUtils } from '../../chat/JumpUtils'
import { currentUserId } from '../../core/currentUserId'
import { showFailToast, showInfoToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { ContactPersonDatabaseController } from '../../groups/ContactPersonDatabaseController'
import { createGroupWith } from '../../groups/createGroup'
import { fetchNewGroup } from '../../im/fetchNewGroup'
import { S } from '../../l10n/S'
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog'

/** Offers to talk with the person who has sent the link: in the group that it names, or in a new one. */
export async function followUserCard(userId: string, userName = '', imGroupId = ''): Promise<void> {
  // A user ID alone isn't enough: without a name or a group, the link is ignored without a
  // message.
  if (!userName && !imGroupId) return
  if (userId === currentUserId()) return showInfoToast(S.current.thisIsYourOwnQrCode)
  // Resolves to the value given to `pop`: true on confirming, nothing on cancelling.
  const wantsToChat = await navigator.push<boolean>({
    name: '/FriendAddedDialog',
    kind: 'dialog',
    render: () =>
      createElement(ConfirmationDialog, {
        title: S.current.friendAdded,
        content: userName,
        cancelText: S.current.cancel,
        confirmText: S.current.chatNow,
        onCancel: () => navigator.pop(),
        onConfirm: () => navigator.pop(true),
      }),
  })
  if (!wantsToChat) return
  const group = imGroupId ? await fetchNewGroup(imGroupId) : await groupWith(userId)
  if (!group) return
  navigator.popToFirst()
  void JumpUtils.jumpToGroupChat(group)
}

/**
 * Creates a group only for a new contact. A deactivated account or an existing friend gives a
 * message and undefined.
 */
async function groupWith(userId: string) {
  const ship = await locator.find(ContactPersonDatabaseController).setContactPersonRemarkName({
    targetUserId: userId,
    remarkName: '',
    optionType: 1,
    friendSource: 2,
    isTwoWay: true,
  })
  if (!ship) return undefined
  // Only an explicit false counts as deactivated, not a missing value.
  if (ship.targetUserIsExist === false) showFailToast(S.current.thisAccountHasBeenDeactivated)
  else if (ship.isFriend) showFailToast(S.current.youAreAlreadyFriends)
  else {
    return createGroupWith([
      {
        registration_credential: ship.targetUserRegistrationCredential ?? '',
        auth_type: ship.targetUserAuthType ?? '',
      },
    ])
  }
  return undefined
}
