import type { PushMessage } from './PushMessage'

const cacheKey = '/tapped'
const openCache = () => caches.open('zorvi-notifications')

/** Called by the service worker when a notification is tapped, because the app may have to start first. */
export async function saveTappedMessage(message: PushMessage): Promise<void> {
  await (await openCache()).put(cacheKey, new Response(JSON.stringify(message)))
}

/** Also undefined if the browser blocks site data or can't read the cache. */
async function readTappedMessage(): Promise<Response | undefined> {
  try {
    return await (await openCache()).match(cacheKey)
  } catch {
    return undefined
  }
}

/** Whether a tapped notification is still unhandled, for example because it has just started the app. */
export const hasTappedMessage = async (): Promise<boolean> => (await readTappedMessage()) !== undefined

/** Returns the message only once, and to only one tab: the one that deletes it. */
export async function takeTappedMessage(): Promise<PushMessage | undefined> {
  const message = await readTappedMessage()
  return message && (await (await openCache()).delete(cacheKey)) ? message.json() : undefined
}
