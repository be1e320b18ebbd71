import { navigator } from '../core/navigator/Navigator'
import { consumePersistedProps } from '../core/navigator/persistProps'
import { forgotPasswordPage, registerPage } from './pages'

/** At startup, reopens the form if the phone killed the app while the user was looking up the emailed code. */
export function reopenVerificationForm(): void {
  for (const form of [forgotPasswordPage, registerPage]) {
    const props = consumePersistedProps(form)
    if (props && navigator.wasInterrupted) void form.open(props)
  }
}
