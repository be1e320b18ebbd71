import { eventBus } from '../../core/EventBus'
import { GroupNotificationInitEvent } from '../../core/events/GroupNotificationInitEvent'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'

/**
 * Tapped before there was a connection to the messaging service, perhaps before anybody was signed in; and where the
 * user was then.
 */
let held: { lead: () => unknown; place: RouteEntry | undefined } | undefined

eventBus.on(GroupNotificationInitEvent, () => {
  const tap = held
  held = undefined
  // Whoever has found something else to read meanwhile is left there.
  if (tap && (navigator.top === tap.place || navigator.page === navigator.stack[0])) tap.lead()
})

/** Leads on once there is a connection. Of two taps the later counts. */
export function holdTap(lead: () => unknown): void {
  held = { lead, place: navigator.top }
}
