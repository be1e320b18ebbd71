import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { AccountForm } from '../form/AccountForm'
import { EmailField } from '../form/EmailField'
import { FormButtons } from '../form/FormButtons'
import type { ForgetLogic } from './ForgetLogic'

/** First step: the email address of the account. */
export const ForgetEmailInput = observer(function ForgetEmailInput({ logic }: { logic: ForgetLogic }) {
  return (
    <AccountForm onSubmit={() => logic.sendCode()}>
      <EmailField
        value={logic.email}
        onChanged={(email) => logic.updateFields({ email })}
        hasError={logic.email !== '' && !logic.isValidEmail}
        enterKeyHint="send"
      />
      <FormButtons
        onBack={() => navigator.pop()}
        submitText={S.current.resetPassword}
        canSubmit={logic.isValidEmail}
        isSubmitWide
      />
    </AccountForm>
  )
})
