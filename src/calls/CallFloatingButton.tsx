import { observer } from 'mobx-react-lite'
import { lazy, Suspense } from 'react'
import type { RtcLogic } from './RtcLogic'

/** Whoever is in a call has its code already. */
const CallFloatingButtonWidget = lazy(async () => ({
  default: (await import('./callCode')).CallFloatingButtonWidget,
}))

/** Floats while the user is in a call and looks at something else, and while a call waits that was put aside. */
export const CallFloatingButton = observer(function CallFloatingButton({ calls }: { calls: RtcLogic }) {
  const { call, invitation, inCall, isRoomInSight } = calls
  const isAway = inCall && !isRoomInSight
  if (!isAway && !invitation?.isParked) return null
  return (
    <Suspense>
      <CallFloatingButtonWidget
        startedAt={isAway ? call?.startedAt : undefined}
        onTap={() => (isAway ? calls.showRoom() : invitation?.show())}
      />
    </Suspense>
  )
})
