import { isSafari } from '../device/isSafari'
import type { PushMessage } from '../notifications/PushMessage'
import { pushMessageOf, showPushMessage } from '../notifications/showPushMessage'
import { saveTappedMessage } from '../notifications/tappedMessage'
import { isBackendPath } from './backendPaths'

/**
 * To a page of the app: something was pushed while the user is looking at it, or a notification was tapped. The page takes
 * up what was left for it, or else asks here, with the word `tapped`, too.
 */
export type WorkerMessage = { pushed: PushMessage } | 'tapped' | { tapped: PushMessage }

const worker = self as unknown as ServiceWorkerGlobalScope

/** Those of the app, the one used last first: the back end has pages at the same origin. */
async function getAppWindows(): Promise<readonly WindowClient[]> {
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return windows.filter(({ url }) => !isBackendPath(new URL(url).pathname))
}

const postToWindow = (page: Client | undefined, note: WorkerMessage) => page?.postMessage(note)

worker.addEventListener('push', (event) => {
  if (event.data) event.waitUntil(handlePush({ messageId: crypto.randomUUID(), ...event.data.json() }))
})

async function handlePush(message: PushMessage): Promise<void> {
  const seen = (await getAppWindows()).find(({ visibilityState }) => visibilityState === 'visible')
  if (isSafari(navigator.userAgent)) {
    // It sends no more once three messages have shown nothing, be it to somebody who is looking at the app.
    const { notification = {} } = message
    await showPushMessage(worker.registration, { ...message, notification }, Boolean(seen))
  } else if (seen) postToWindow(seen, { pushed: message })
  else await showPushMessage(worker.registration, message)
}

/** Tapped, and not left for the app: the phone has no room. */
let unsavedTappedMessage: PushMessage | undefined

worker.addEventListener('message', ({ data, source }) => {
  if (data !== 'tapped' || !unsavedTappedMessage) return
  postToWindow(source as Client, { tapped: unsavedTappedMessage })
  unsavedTappedMessage = undefined
})

/** A notification leads back to the app. */
worker.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(pushMessageOf(event.notification)))
})

async function openApp(message: PushMessage | undefined): Promise<void> {
  if (message) {
    await saveTappedMessage(message).catch(() => {
      unsavedTappedMessage = message
    })
  }
  const [page] = await getAppWindows()
  if (message) postToWindow(page, 'tapped')
  await (page ? page.focus() : worker.clients.openWindow('/'))
}
