import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { persistProps } from '../../core/navigator/persistProps'
import { useOwnRoute } from '../../core/navigator/useOwnRoute'
import { AccountScreen } from '../form/AccountScreen'
import { forgotPasswordPage } from '../pages'
import { ForgetEmailInput } from './ForgetEmailInput'
import { ForgetLogic } from './ForgetLogic'
import { ForgetUpdateInput } from './ForgetUpdateInput'

export const ForgetPage = observer(function ForgetPage({ email = '' }: { email?: string }) {
  const [logic] = useState(() => new ForgetLogic(email))
  useEffect(() => () => logic.countdown.stop(), [logic])
  const page = useOwnRoute()
  const codeSentTo = logic.stage === 'code' && logic.email
  // Allows `reopenVerificationForm` to continue with this step.
  useEffect(
    () => (codeSentTo ? persistProps(forgotPasswordPage, { email: codeSentTo }) : undefined),
    [codeSentTo],
  )

  return (
    <AccountScreen>
      {logic.stage === 'email' ? (
        <ForgetEmailInput logic={logic} />
      ) : (
        <ForgetUpdateInput logic={logic} onUpdated={() => page && navigator.remove(page)} />
      )}
    </AccountScreen>
  )
})
