import type { PushMessage } from './PushMessage'

const place = '/tapped'
const open = () => caches.open('zorvi-notifications')

/** The service worker leaves the message here whose notification was tapped: the app may have to start first. */
export async function leaveTapped(message: PushMessage): Promise<void> {
  await (await open()).put(place, new Response(JSON.stringify(message)))
}

/** Whether somebody is still to take it, as at a start. */
export async function isTapLeft(): Promise<boolean> {
  const cache = await open().catch(() => undefined)
  return (await cache?.match(place)) !== undefined
}

/** Only one of those who ask gets it, and only once. */
export async function takeTapped(): Promise<PushMessage | undefined> {
  const cache = await open().catch(() => undefined) // The browser keeps no data of sites.
  const left = await cache?.match(place)
  return left && (await cache?.delete(place)) ? left.json() : undefined
}
