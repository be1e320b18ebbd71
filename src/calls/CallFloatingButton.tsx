import { observer } from 'mobx-react-lite'
import { lazy, Suspense } from 'react'
import type { RtcLogic } from './RtcLogic'

/** Whoever is in a call has its code already. */
const CallFloatingButtonWidget = lazy(async () => ({
  default: (await import('./lazyCallModules')).CallFloatingButtonWidget,
}))

/** Floats while the user is in a call and looks at something else, and while a call waits that was put aside. */
export const CallFloatingButton = observer(function CallFloatingButton({
  calls: rtcLogic,
}: {
  calls: RtcLogic
}) {
  const { call, incomingCall, inCall, isRoomVisible } = rtcLogic
  const isAway = inCall && !isRoomVisible
  if (!isAway && !incomingCall?.isMinimized) return null
  return (
    <Suspense>
      <CallFloatingButtonWidget
        startedAt={isAway ? call?.startedAt : undefined}
        onTap={() => (isAway ? rtcLogic.showRoom() : incomingCall?.show())}
      />
    </Suspense>
  )
})
