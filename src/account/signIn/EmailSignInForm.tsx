/*
 * Shows the email and password form of the sign-in page, with ways to reset the password, to
 * register and to go back to the sign-in options. The fields live in the `LoginLogic` passed in,
 * so they aren't tied to the life of this component. Typing goes through the setters of
 * `emailInput`, whose getters decide on the error mark and the submit button. Most actions also
 * report an analytics event.
 */
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { phrase } from '../../l10n/phrase'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { AccountForm } from '../form/AccountForm'
import { CustomPasswordField } from '../form/CustomPasswordField'
import { EmailField } from '../form/EmailField'
import { FormButtons } from '../form/FormButtons'
import type { LoginLogic } from '../LoginLogic'
import { forgotPasswordPage, registerPage } from '../pages'
import styles from './EmailSignInForm.module.css'

export const EmailSignInForm = observer(function EmailSignInForm({ logic }: { logic: LoginLogic }) {
  // The object is taken out, but its fields are read during render, so `observer` still tracks
  // each of them.
  const { emailInput: input } = logic
  // The phone's back button goes back to the sign-in options instead of leaving the app.
  useEffect(() => navigator.pushBackHandler(() => logic.showForm('providers')), [logic])
  // Preload the next pages, because their code can take a while on a slow network.
  useEffect(() => {
    // The empty dependency list below makes this run once per mount, not on each keystroke.
    forgotPasswordPage.preload()
    registerPage.preload()
    sessionLifecycle.preloadHomePage()
  }, [])
  const trackEvent = (event: AnalyticEvent) => locator.find(AnalyticsManager).eventTo(['singular'], event)
  const signIn = () => {
    // The check guards the login only. The event below is reported even for incomplete input, so
    // it counts attempts rather than successful sign-ins. The login isn't awaited, so the event
    // doesn't wait for the server.
    if (input.canSignIn) void logic.login()
    trackEvent(AnalyticEvent.loginEmailSignIn)
  }
  // Leads to the same place as the phone's back button, but only this path reports the event here.
  const goBack = () => {
    trackEvent(AnalyticEvent.loginEmailBack)
    logic.showForm('providers')
  }
  const resetPassword = () => {
    void forgotPasswordPage.open()
    // Clears the password without waiting for the page to open, so the forgotten one is gone when
    // the user returns. The email address stays.
    input.setPassword('')
  }
  const signUp = () => {
    // Not awaited, so the event is reported right away and not after the page has closed.
    void registerPage.open()
    trackEvent(AnalyticEvent.register)
  }
  return (
    <AccountForm onSubmit={signIn}>
      <EmailField
        value={input.email}
        onChanged={(email) => input.setEmail(email)}
        hasError={!input.isValidEmailShow}
      />
      <CustomPasswordField
        value={input.password}
        onChanged={(password) => input.setPassword(password)}
        isMasked={input.isPasswordHidden}
        onToggleVisibility={() => input.togglePasswordVisibility()}
        hintText={S.current.enterPassword}
        autoComplete="current-password"
        enterKeyHint="go"
      />
      <button type="button" className={styles.forgot} onClick={resetPassword}>
        {phrase.withPunctuation(S.current.forgotPassword, '?')}
      </button>
      <FormButtons onBack={goBack} submitText={S.current.signIn} canSubmit={input.canSignIn} isSubmitWide />
      <p className={styles.signUp}>
        {S.current.dontHaveAnAccount}{' '}
        <button type="button" onClick={signUp}>
          {S.current.signUp}
        </button>
      </p>
    </AccountForm>
  )
})
