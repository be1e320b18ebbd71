/*
 * Renders the state of JoinGroupLogic as a confirmation dialog and leaves closing it after a
 * successful join to that logic.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog'
import type { JoinGroupLogic } from './JoinGroupLogic'

/** Asks whether the user wants to join a group. Stays open while joining. */
export const JoinGroupDialog = observer(function JoinGroupDialog({ logic }: { logic: JoinGroupLogic }) {
  // While `isJoining` is true, a tap outside doesn't close the dialog. The logic resets it after
  // 5000 ms at the latest, so a slow request doesn't block the user for longer.
  return (
    <ConfirmationDialog
      title={S.current.welcomeToJoin}
      content={logic.group.group_name ?? ''}
      cancelText={S.current.cancel}
      confirmText={S.current.join}
      loadingText={S.current.joining}
      isLoading={logic.isJoining}
      closesOnOutsideTap={!logic.isJoining}
      onCancel={() => navigator.pop()}
      onConfirm={() => void logic.join()}
    />
  )
})
