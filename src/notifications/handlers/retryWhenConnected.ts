import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'

/**
 * Tapped before there was a connection to the messaging service, perhaps before anybody was signed in; and where the
 * user was then.
 */
let pendingTap: { open: () => unknown; route: RouteEntry | undefined } | undefined

eventBus.on(GroupNotificationInitEvent, () => {
  const tap = pendingTap
  pendingTap = undefined
  // Whoever has found something else to read meanwhile is left there.
  if (tap && (navigator.top === tap.route || navigator.page === navigator.stack[0])) tap.open()
})

/** Leads on once there is a connection. Of two taps the later counts. */
export function retryWhenConnected(open: () => unknown): void {
  pendingTap = { open, route: navigator.top }
}
