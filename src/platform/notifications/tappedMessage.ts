import type { PushMessage } from './PushMessage'

const cacheKey = '/tapped'
const openCache = () => caches.open('zorvi-notifications')

/** The service worker leaves the message here whose notification was tapped: the app may have to start first. */
export async function saveTappedMessage(message: PushMessage): Promise<void> {
  await (await openCache()).put(cacheKey, new Response(JSON.stringify(message)))
}

/** Undefined also where the browser keeps no data of sites, or can't read it. */
async function readTappedMessage(): Promise<Response | undefined> {
  try {
    return await (await openCache()).match(cacheKey)
  } catch {
    return undefined
  }
}

/** Whether somebody is still to take it, as at a start. */
export const hasTappedMessage = async (): Promise<boolean> => (await readTappedMessage()) !== undefined

/** Only one of those who ask gets it, and only once. */
export async function takeTappedMessage(): Promise<PushMessage | undefined> {
  const message = await readTappedMessage()
  return message && (await (await openCache()).delete(cacheKey)) ? message.json() : undefined
}
