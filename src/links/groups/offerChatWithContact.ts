/*
 * Asks in a dialog whether to chat with the user from a link, and waits for the answer before it
 * starts anything. Confirming leads into the group that the link names, or without one to
 * addContactAndStartChat. The user's own link ends in a toast.
 */
import type { ComponentProps } from 'react'
import { currentUserId } from '../../core/currentUserId'
import { showInfoToast } from '../../core/feedback/toastUtil'
import { navigator } from '../../core/navigator/Navigator'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog'
import { addContactAndStartChat } from './addContactAndStartChat'

const friendAddedDialog = page<ComponentProps<typeof ConfirmationDialog>, boolean>(
  '/FriendAddedDialog',
  () => ConfirmationDialog,
  { kind: 'dialog' },
)

/** Offers to chat with the user who shared the link, in the group that it names or in a new one. */
export async function offerChatWithContact(userId: string, userName = '', imGroupId = ''): Promise<void> {
  if (!userName && !imGroupId) return
  if (userId === currentUserId()) return showInfoToast(S.current.thisIsYourOwnQrCode)
  // Created before the dialog opens, so the check starts when the link is followed and not when
  // the user answers.
  const isStillHere = navigator.createStillHereCheck()
  const wantsToChat = await friendAddedDialog.open({
    title: S.current.friendAdded,
    content: userName,
    cancelText: S.current.cancel,
    confirmText: S.current.chatNow,
    // Popping without a value makes the answer falsy, so a cancelled dialog changes no contacts or
    // groups.
    onCancel: () => navigator.pop(),
    onConfirm: () => navigator.pop(true),
  })
  if (!wantsToChat) return
  if (imGroupId) await openJoinedGroup({ third_chat_group_id: imGroupId }, isStillHere)
  else await addContactAndStartChat(userId)
}
