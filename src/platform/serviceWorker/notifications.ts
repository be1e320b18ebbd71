import type { PushMessage } from '../notifications/PushMessage'
import { messageOf, showPushMessage } from '../notifications/showPushMessage'
import { leaveTapped } from '../notifications/tappedMessage'
import { isBackendPath } from './backendPaths'

/** To a page of the app: something was pushed while the user is looking at it, or a notification was tapped. */
export type WorkerNote = { pushed: PushMessage } | 'tapped'

const worker = self as unknown as ServiceWorkerGlobalScope

/** Those of the app, the one used last first: the back end has pages at the same origin. */
async function pages(): Promise<readonly WindowClient[]> {
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return windows.filter(({ url }) => !isBackendPath(new URL(url).pathname))
}

const tell = (page: Client | undefined, note: WorkerNote) => page?.postMessage(note)

worker.addEventListener('push', (event) => {
  if (event.data) event.waitUntil(take(event.data.json()))
})

async function take(message: PushMessage): Promise<void> {
  const seen = (await pages()).find(({ visibilityState }) => visibilityState === 'visible')
  if (seen) tell(seen, { pushed: message })
  else await showPushMessage(worker.registration, message)
}

/** A notification leads back to the app. */
worker.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(messageOf(event.notification)))
})

async function openApp(message: PushMessage | undefined): Promise<void> {
  if (message) await leaveTapped(message)
  const [page] = await pages()
  if (message) tell(page, 'tapped')
  await (page ? page.focus() : worker.clients.openWindow('/'))
}
