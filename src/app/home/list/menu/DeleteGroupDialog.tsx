/*
 * Asks for confirmation, then has `AgoraLogic` delete the conversation while the dialog shows that
 * it is loading. The dialog goes away whether or not the deletion succeeds; a failure is told by a
 * toast.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { showFailToast } from '../../../../core/feedback/toastUtil'
import { navigator } from '../../../../core/navigator/Navigator'
import type { AgoraLogic } from '../../../../im/AgoraLogic'
import { S } from '../../../../l10n/S'
import type { GroupChat } from '../../../../model/group/GroupChat'
import { ConfirmationDialog } from '../../../../ui/dialogs/ConfirmationDialog'

interface Props {
  agora: AgoraLogic
  group: GroupChat
}

/** Deletes the conversation with all its messages, for this user only. */
export const DeleteGroupDialog = observer(function DeleteGroupDialog({ agora, group }: Props) {
  const [isDeleting, setDeleting] = useState(false)
  const remove = async () => {
    // The user may close the dialog before the request has finished.
    const dialog = navigator.top!
    setDeleting(true)
    const isDeleted = await agora.deleteConversation(group.imGroupId)
    // Removes this very dialog instead of popping the top page, since something else may be on top
    // by now.
    navigator.remove(dialog)
    // Nothing is left to retry from here, so after a failure the user has to open the dialog
    // again.
    if (!isDeleted) showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
  }
  return (
    <ConfirmationDialog
      title=""
      content={S.current.onceDeletedGroupChatHistoryWillBeCleared}
      cancelText={S.current.cancel}
      confirmText={S.current.delete}
      isLoading={isDeleting}
      onCancel={() => navigator.pop()}
      onConfirm={() => void remove()}
    />
  )
})
