import type { PushMessage } from './PushMessage'

const cacheKey = '/tapped'
const openCache = () => caches.open('zorvi-notifications')

/** Called by the service worker when a notification is tapped, because the app may have to start first. */
export async function saveTappedPushMessage(message: PushMessage): Promise<void> {
  await (await openCache()).put(cacheKey, new Response(JSON.stringify(message)))
}

/** Also undefined if the browser blocks site data or can't read the cache. */
async function readTappedPushMessage(): Promise<Response | undefined> {
  try {
    return await (await openCache()).match(cacheKey)
  } catch {
    return undefined
  }
}

/** Whether a tapped notification is still unhandled, for example because it has just started the app. */
export const hasTappedPushMessage = async (): Promise<boolean> =>
  (await readTappedPushMessage()) !== undefined

/** Returns the message only once, and to only one tab: the one that deletes it. */
export async function consumeTappedPushMessage(): Promise<PushMessage | undefined> {
  const message = await readTappedPushMessage()
  return message && (await (await openCache()).delete(cacheKey)) ? message.json() : undefined
}
