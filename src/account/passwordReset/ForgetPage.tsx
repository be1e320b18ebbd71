import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { AccountScreen } from '../form/AccountScreen'
import { forgetPage } from '../pages'
import { ForgetEmailInput } from './ForgetEmailInput'
import { ForgetLogic } from './ForgetLogic'
import { ForgetUpdateInput } from './ForgetUpdateInput'

export const ForgetPage = observer(function ForgetPage() {
  const [logic] = useState(() => new ForgetLogic())
  useEffect(() => () => logic.countdown.stop(), [logic])

  return (
    <AccountScreen>
      {logic.stage === 'email' ? (
        <ForgetEmailInput logic={logic} />
      ) : (
        <ForgetUpdateInput logic={logic} onUpdated={() => forgetPage.close()} />
      )}
    </AccountScreen>
  )
})
