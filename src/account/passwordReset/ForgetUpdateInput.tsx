import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { AccountForm } from '../form/AccountForm'
import { CodeField } from '../form/CodeField'
import { CustomPasswordField } from '../form/CustomPasswordField'
import { FormButtons } from '../form/FormButtons'
import type { ForgetLogic } from './ForgetLogic'

interface Props {
  logic: ForgetLogic
  onUpdated: () => void
}

/** The code that was mailed, and the new password twice. */
export const ForgetUpdateInput = observer(function ForgetUpdateInput({ logic, onUpdated }: Props) {
  const update = async () => {
    if (await logic.updatePassword()) onUpdated()
  }
  return (
    <AccountForm onSubmit={update}>
      {/* Tells a password manager whose password changes */}
      <input hidden readOnly autoComplete="username" value={logic.email} />
      <CodeField
        value={logic.code}
        onChanged={(code) => logic.type({ code })}
        countdown={logic.countdown}
        canSend={logic.isValidEmail}
        onSend={() => logic.sendCode()}
      />
      <CustomPasswordField
        value={logic.password}
        onChanged={(password) => logic.type({ password })}
        isHidden={logic.isPasswordHidden}
        onToggle={() => logic.togglePassword()}
        hintText={S.current.enterPassword}
        isWeak={logic.isWeakPassword}
        autoComplete="new-password"
      />
      <CustomPasswordField
        value={logic.confirmation}
        onChanged={(confirmation) => logic.type({ confirmation })}
        isHidden={logic.isConfirmationHidden}
        onToggle={() => logic.toggleConfirmation()}
        hintText={S.current.enterConfirmPassword}
        isWeak={logic.isConfirmWeakPassword}
        autoComplete="new-password"
        enterKeyHint="go"
      />
      <FormButtons
        onBack={() => logic.backToEmail()}
        submitText={S.current.updatePassword}
        isReady={logic.canResetPassword}
        isBusy={logic.isUpdating}
        isWide
      />
    </AccountForm>
  )
})
