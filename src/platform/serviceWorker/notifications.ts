import { isWebKitUserAgent } from '../device/isWebKitUserAgent'
import type { PushMessage } from '../notifications/PushMessage'
import { pushMessageOf, showPushMessage } from '../notifications/showPushMessage'
import { saveTappedPushMessage } from '../notifications/tappedPushMessage'
import { isBackendPath } from './backendPaths'

/**
 * Tells a page of the app that a message was pushed while the page is visible, or that a notification was tapped. After
 * "tapped", the page calls `consumeTappedPushMessage`. If that finds nothing, the page replies with "tapped", and gets the
 * message itself.
 */
export type WorkerMessage = { pushed: PushMessage } | 'tapped' | { tapped: PushMessage }

const worker = self as unknown as ServiceWorkerGlobalScope

/** Most recently used first. Leaves out pages of the back end, which have the same origin. */
async function getAppWindows(): Promise<readonly WindowClient[]> {
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return windows.filter(({ url }) => !isBackendPath(new URL(url).pathname))
}

const postToWindow = (page: Client | undefined, message: WorkerMessage) => page?.postMessage(message)

worker.addEventListener('push', (event) => {
  if (event.data) event.waitUntil(handlePush({ messageId: crypto.randomUUID(), ...event.data.json() }))
})

async function handlePush(message: PushMessage): Promise<void> {
  const visibleWindow = (await getAppWindows()).find(({ visibilityState }) => visibilityState === 'visible')
  if (isWebKitUserAgent(navigator.userAgent)) {
    // Safari stops delivering messages after three that showed no notification, even if the app was visible.
    const { notification = {} } = message
    await showPushMessage(worker.registration, { ...message, notification }, Boolean(visibleWindow))
  } else if (visibleWindow) postToWindow(visibleWindow, { pushed: message })
  else await showPushMessage(worker.registration, message)
}

/** The tapped message, if it couldn't be saved for the app because the disk is full. */
let unsavedTappedMessage: PushMessage | undefined

worker.addEventListener('message', ({ data, source }) => {
  if (data !== 'tapped' || !unsavedTappedMessage) return
  postToWindow(source as Client, { tapped: unsavedTappedMessage })
  unsavedTappedMessage = undefined
})

worker.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(pushMessageOf(event.notification)))
})

async function openApp(message: PushMessage | undefined): Promise<void> {
  if (message) {
    await saveTappedPushMessage(message).catch(() => {
      unsavedTappedMessage = message
    })
  }
  const [page] = await getAppWindows()
  if (message) postToWindow(page, 'tapped')
  await (page ? page.focus() : worker.clients.openWindow('/'))
}
