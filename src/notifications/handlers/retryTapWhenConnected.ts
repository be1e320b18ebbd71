import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'

/**
 * A notification that was tapped before there was a connection to the messaging service, maybe even before sign-in.
 * `route` is where the user was at that time.
 */
let pendingTap: { open: () => unknown; route: RouteEntry | undefined } | undefined

eventBus.on(GroupNotificationInitEvent, () => {
  const tap = pendingTap
  pendingTap = undefined
  if (!tap) return
  const isOnSameRoute = navigator.top === tap.route
  const isOnFirstPage = navigator.page === navigator.stack[0]
  // Don't interrupt users who have opened something else in the meantime.
  if (isOnSameRoute || isOnFirstPage) tap.open()
})

/** Runs `open` when the messaging service is connected. A later tap replaces an earlier one. */
export function retryTapWhenConnected(open: () => unknown): void {
  pendingTap = { open, route: navigator.top }
}
