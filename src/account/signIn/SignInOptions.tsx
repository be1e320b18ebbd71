/*
 * Renders the buttons for choosing a way to sign in. Each choice goes to the `logic` passed in,
 * which starts the Google sign-in or shows the email form, and is then counted as an analytics
 * event. `logic.hasGoogle` decides both whether the Google button appears and how the email button
 * is worded.
 */
import { observer } from 'mobx-react-lite'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import type { LoginLogic } from '../LoginLogic'
import styles from './SignInOptions.module.css'

/** The sign-in options: Google or email. */
export const SignInOptions = observer(function SignInOptions({ logic }: { logic: LoginLogic }) {
  const trackEvent = (event: AnalyticEvent) => locator.find(AnalyticsManager).eventTo(['singular'], event)
  const chooseGoogle = () => {
    // The sign-in isn't awaited, so the event counts the choice and not its outcome.
    void logic.onGoogleLogin()
    trackEvent(AnalyticEvent.loginWithGoogle)
  }
  const chooseEmail = () => {
    logic.showForm('email')
    trackEvent(AnalyticEvent.loginWithOther)
  }
  return (
    <div className={styles.options}>
      {logic.hasGoogle && (
        <button type="button" className={styles.google} onClick={chooseGoogle}>
          <SvgIcon name="icon_google" size={24} />
          {S.current.continueWithGoogle}
        </button>
      )}
      <button type="button" className={styles.other} onClick={chooseEmail}>
        <SvgIcon name="icon_email" size={24} />
        {logic.hasGoogle ? S.current.continueWithOtherWays : S.current.continueWithEmail}
      </button>
    </div>
  )
})
