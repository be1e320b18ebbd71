import { navigator } from '../core/navigator/Navigator'
import { takePersistedProps } from '../core/navigator/persistProps'
import { forgetPage, registerPage } from './pages'

/** At the start: somebody was reading the mail with their code when the phone stopped the app. */
export function reopenAccountForm(): void {
  for (const form of [forgetPage, registerPage]) {
    const props = takePersistedProps(form)
    if (props && navigator.wasInterrupted) void form.open(props)
  }
}
