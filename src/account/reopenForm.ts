import { takeKeptProps } from '../core/navigator/keptProps'
import { navigator } from '../core/navigator/Navigator'
import { forgetPage, registerPage } from './pages'

/** At the start: somebody was reading the mail with their code when the phone stopped the app. */
export function reopenForm(): void {
  for (const form of [forgetPage, registerPage]) {
    const props = takeKeptProps(form)
    if (props && navigator.wasInterrupted) void form.open(props)
  }
}
