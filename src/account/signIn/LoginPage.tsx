import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { AccountScreen } from '../form/AccountScreen'
import { LoginLogic } from '../LoginLogic'
import { EmailSignInForm } from './EmailSignInForm'
import { SignInOptions } from './SignInOptions'

/** The first page for signed-out users. If a notification opens it a second time, both pages share their state. */
export const LoginPage = observer(function LoginPage() {
  const [logic] = useState(() => locator.maybeFind(LoginLogic) ?? new LoginLogic())

  useEffect(() => {
    if (locator.isRegistered(LoginLogic)) return
    locator.put(LoginLogic, () => logic)
    return () => locator.delete(LoginLogic)
  }, [logic])

  return (
    <AccountScreen isLogoCentered={logic.form === 'providers'}>
      {logic.form === 'providers' ? <SignInOptions logic={logic} /> : <EmailSignInForm logic={logic} />}
    </AccountScreen>
  )
})
