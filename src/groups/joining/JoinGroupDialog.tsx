import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog'
import type { Joining } from './Joining'

/** Asks whether the user wants to come into a group. It stays while the user is on the way. */
export const JoinGroupDialog = observer(function JoinGroupDialog({ joining }: { joining: Joining }) {
  return (
    <ConfirmationDialog
      title={S.current.welcomeToJoin}
      content={joining.group.group_name ?? ''}
      cancelText={S.current.cancel}
      confirmText={S.current.join}
      loadingText={S.current.joining}
      isLoading={joining.isJoining}
      closesOnOutsideTap={!joining.isJoining}
      onCancel={() => navigator.pop()}
      onConfirm={() => void joining.join()}
    />
  )
})
