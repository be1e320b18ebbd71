import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { AccountForm } from '../form/AccountForm'
import { CustomPasswordField } from '../form/CustomPasswordField'
import { FormButtons } from '../form/FormButtons'
import { VerificationCodeField } from '../form/VerificationCodeField'
import type { ForgetLogic } from './ForgetLogic'

interface Props {
  logic: ForgetLogic
  onUpdated: () => void
}

/** Second step: the emailed code, and the new password twice. */
export const ForgetUpdateInput = observer(function ForgetUpdateInput({ logic, onUpdated }: Props) {
  const update = async () => {
    if (await logic.updatePassword()) onUpdated()
  }
  return (
    <AccountForm onSubmit={update}>
      {/* Tells password managers which account the new password is for */}
      <input hidden readOnly autoComplete="username" value={logic.email} />
      <VerificationCodeField
        value={logic.code}
        onChanged={(code) => logic.updateFields({ code })}
        countdown={logic.countdown}
        canSend={logic.isValidEmail}
        onSend={() => logic.sendCode()}
      />
      <CustomPasswordField
        value={logic.password}
        onChanged={(password) => logic.updateFields({ password })}
        isMasked={logic.isPasswordHidden}
        onToggleVisibility={() => logic.togglePasswordVisibility()}
        hintText={S.current.enterPassword}
        isWeak={logic.isWeakPassword}
        autoComplete="new-password"
      />
      <CustomPasswordField
        value={logic.confirmation}
        onChanged={(confirmation) => logic.updateFields({ confirmation })}
        isMasked={logic.isConfirmationHidden}
        onToggleVisibility={() => logic.toggleConfirmationVisibility()}
        hintText={S.current.enterConfirmPassword}
        isWeak={logic.isConfirmWeakPassword}
        autoComplete="new-password"
        enterKeyHint="go"
      />
      <FormButtons
        onBack={() => logic.backToEmail()}
        submitText={S.current.updatePassword}
        canSubmit={logic.canResetPassword}
        isSubmitting={logic.isUpdating}
        isSubmitWide
      />
    </AccountForm>
  )
})
