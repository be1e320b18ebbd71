import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog'

/** Offers to fetch a new app key if the stored one is invalid. */
export function AppKeyDialog({ onConfirm }: { onConfirm: () => void }) {
  return (
    <ConfirmationDialog
      title="提示"
      content="未获取到AppKey,是否重新获取?"
      cancelText={S.current.cancel}
      confirmText={S.current.retry}
      onCancel={() => navigator.pop()}
      onConfirm={onConfirm}
    />
  )
}
