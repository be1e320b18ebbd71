import { observer } from 'mobx-react-lite'
import { lazy, Suspense } from 'react'
import type { RtcLogic } from './RtcLogic'

/** During a call, this code has already been loaded. */
const CallFloatingButtonWidget = lazy(async () => ({
  default: (await import('./lazyCallModules')).CallFloatingButtonWidget,
}))

/** Shown during a call while its page isn't visible, and while an incoming call is minimized. */
export const CallFloatingButton = observer(function CallFloatingButton({ calls }: { calls: RtcLogic }) {
  const { call, incomingCall, inCall, isCallPageVisible } = calls
  const isCallHidden = inCall && !isCallPageVisible
  if (!isCallHidden && !incomingCall?.isMinimized) return null
  return (
    <Suspense>
      <CallFloatingButtonWidget
        startedAt={isCallHidden ? call?.startedAt : undefined}
        onTap={() => (isCallHidden ? calls.showCallPage() : incomingCall?.show())}
      />
    </Suspense>
  )
})
