import { observer } from 'mobx-react-lite'
import { loginPage } from '../../account/loginPage'
import { ApiProvider } from '../../core/ApiProvider'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { GlobalFloatingWrapper } from '../../ui/widgets/floating/GlobalFloatingWrapper'
import { homePage } from '../homePage'
import styles from './DebugButton.module.css'
import { debugPage } from './debugPages'

/** Floats above the sign-in page and the home page, and opens the developer page. */
export const DebugButton = observer(function DebugButton() {
  const isShown = [loginPage.name, homePage.name].includes(navigator.top?.name ?? '')
  return (
    <div className={styles.layer} hidden={!isShown}>
      <GlobalFloatingWrapper openDebugPage={() => void openDebugPage()}>{null}</GlobalFloatingWrapper>
    </div>
  )
})

async function openDebugPage(): Promise<void> {
  await debugPage.open()
  // The developer may have deleted the user's data, without which the home page doesn't work.
  if (locator.find(ApiProvider).token || !homePage.isOpen) return
  void sessionLifecycle.cleanUpSession()
  sessionLifecycle.openSignInPage()
}
