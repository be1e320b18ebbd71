/*
 * Asks for confirmation before signing out through the shared `MineInfoLogic`.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog'
import { MineInfoLogic } from '../../user/MineInfoLogic'

/** Stays open until the sign-in page replaces all pages. */
export const SignOutDialog = observer(function SignOutDialog() {
  // Only cancelling pops the dialog. Confirming passes on whatever `signOut` returns and leaves
  // the dialog where it is.
  return (
    <ConfirmationDialog
      title={S.current.areYouSureYouWantToSignOutYourAccount}
      titleSize={18}
      cancelText={S.current.cancel}
      confirmText={S.current.signOut}
      onCancel={() => navigator.pop()}
      onConfirm={() => locator.find(MineInfoLogic).signOut()}
    />
  )
})
