/*
 * Shows the registration form and connects it to one `RegisterLogic` per mount. Typing goes
 * through the setters of `input`, and `observer` renders again with the resulting errors and
 * button states. Once a code has been sent, its email address is persisted with the page. A
 * reopened page gets that address as `email` and starts with the field filled in.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { navigator } from '../../core/navigator/Navigator'
import { persistProps } from '../../core/navigator/persistProps'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { AccountForm } from '../form/AccountForm'
import { AccountScreen } from '../form/AccountScreen'
import { CustomPasswordField } from '../form/CustomPasswordField'
import { EmailField } from '../form/EmailField'
import { FormButtons } from '../form/FormButtons'
import { VerificationCodeField } from '../form/VerificationCodeField'
import { registerPage } from '../pages'
import { RegisterLogic } from './RegisterLogic'

/**
 * Without an email address the form starts empty, and nothing is persisted until a code has been
 * sent.
 */
export const RegisterWidget = observer(function RegisterWidget({ email = '' }: { email?: string }) {
  // Created on the first render only: a later change of the `email` prop would not replace the
  // logic or what the user has typed.
  const [logic] = useState(() => new RegisterLogic(email))
  // Reading `codeSentToEmail` during render lets `observer` track it, so the persisting effect
  // below runs again after a code has been sent.
  const { input, countdown, codeSentToEmail } = logic
  // The effect does nothing on mount. It only returns a cleanup, which stops the countdown when
  // the page goes away.
  useEffect(() => () => countdown.stop(), [countdown])
  // Allows `reopenVerificationForm` to reopen this page.
  useEffect(
    () => (codeSentToEmail ? persistProps(registerPage, { email: codeSentToEmail }) : undefined),
    [codeSentToEmail],
  )

  // Passed to the back button of the form. The page is popped first, then the event is reported.
  const goBack = () => {
    navigator.pop()
    locator.find(AnalyticsManager).eventTo(['singular'], AnalyticEvent.registerBack)
  }
  return (
    <AccountScreen>
      <AccountForm onSubmit={() => logic.register()}>
        <EmailField
          value={input.email}
          onChanged={(email) => input.setEmail(email)}
          hasError={!input.isValidEmailUiShow}
        />
        <CustomPasswordField
          value={input.password}
          onChanged={(password) => input.setPassword(password)}
          isMasked={input.isPasswordHidden}
          onToggleVisibility={() => input.togglePasswordVisibility()}
          hintText={S.current.enterPassword}
          isWeak={input.isWeakPassword}
          autoComplete="new-password"
        />
        <VerificationCodeField
          value={input.code}
          onChanged={(code) => input.setCode(code)}
          countdown={countdown}
          canSend={input.canSendCode}
          onSend={() => logic.sendCode()}
          enterKeyHint="go"
        />
        <FormButtons onBack={goBack} submitText={S.current.signIn} canSubmit={input.canRegister} />
      </AccountForm>
    </AccountScreen>
  )
})
