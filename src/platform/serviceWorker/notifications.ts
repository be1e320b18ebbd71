import { isSafari } from '../device/isSafari'
import type { PushMessage } from '../notifications/PushMessage'
import { messageOf, showPushMessage } from '../notifications/showPushMessage'
import { leaveTapped } from '../notifications/tappedMessage'
import { isBackendPath } from './backendPaths'

/**
 * To a page of the app: something was pushed while the user is looking at it, or a notification was tapped. The page takes
 * up what was left for it, or else asks here, with the word `tapped`, too.
 */
export type WorkerNote = { pushed: PushMessage } | 'tapped' | { tapped: PushMessage }

const worker = self as unknown as ServiceWorkerGlobalScope

/** Those of the app, the one used last first: the back end has pages at the same origin. */
async function pages(): Promise<readonly WindowClient[]> {
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return windows.filter(({ url }) => !isBackendPath(new URL(url).pathname))
}

const tell = (page: Client | undefined, note: WorkerNote) => page?.postMessage(note)

worker.addEventListener('push', (event) => {
  if (event.data) event.waitUntil(take({ messageId: crypto.randomUUID(), ...event.data.json() }))
})

async function take(message: PushMessage): Promise<void> {
  const seen = (await pages()).find(({ visibilityState }) => visibilityState === 'visible')
  if (isSafari(navigator.userAgent)) {
    // It sends no more once three messages have shown nothing, be it to somebody who is looking at the app.
    const { notification = {} } = message
    await showPushMessage(worker.registration, { ...message, notification }, Boolean(seen))
  } else if (seen) tell(seen, { pushed: message })
  else await showPushMessage(worker.registration, message)
}

/** Tapped, and not left for the app: the phone has no room. */
let unkept: PushMessage | undefined

worker.addEventListener('message', ({ data, source }) => {
  if (data !== 'tapped' || !unkept) return
  tell(source as Client, { tapped: unkept })
  unkept = undefined
})

/** A notification leads back to the app. */
worker.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openApp(messageOf(event.notification)))
})

async function openApp(message: PushMessage | undefined): Promise<void> {
  if (message) {
    await leaveTapped(message).catch(() => {
      unkept = message
    })
  }
  const [page] = await pages()
  if (message) tell(page, 'tapped')
  await (page ? page.focus() : worker.clients.openWindow('/'))
}
