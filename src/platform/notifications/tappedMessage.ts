import type { PushMessage } from './PushMessage'

const place = '/tapped'
const open = () => caches.open('zorvi-notifications')

/** The service worker leaves the message here whose notification was tapped: the app may have to start first. */
export async function leaveTapped(message: PushMessage): Promise<void> {
  await (await open()).put(place, new Response(JSON.stringify(message)))
}

/** Undefined also where the browser keeps no data of sites, or can't read it. */
async function left(): Promise<Response | undefined> {
  try {
    return await (await open()).match(place)
  } catch {
    return undefined
  }
}

/** Whether somebody is still to take it, as at a start. */
export const isTapLeft = async (): Promise<boolean> => (await left()) !== undefined

/** Only one of those who ask gets it, and only once. */
export async function takeTapped(): Promise<PushMessage | undefined> {
  const message = await left()
  return message && (await (await open()).delete(place)) ? message.json() : undefined
}
