import { isCaptivePortalPage } from '../isCaptivePortalPage'
import { browserPermissions } from '../permissions/browserPermissions'
import type { WorkerMessage } from '../serviceWorker/notifications'
import { withTimeout } from '../withTimeout'
import { messagingPushToken, type PushMessage } from './PushMessage'
import { conversationTag, recallPushMessage, showPushMessage } from './showPushMessage'
import { removeSystemNotification } from './systemNotification'
import { takeTappedMessage } from './tappedMessage'

interface Listener {
  /** While the app was in sight; otherwise the phone has shown it already. */
  onPush(message: PushMessage): void
  /** The notification of this message, perhaps before the app was started. Settled when it has led where it leads. */
  onTap(message: PushMessage): Promise<void>
}

/** In milliseconds: a browser that can't reach its relay goes on trying. */
const subscribeTimeout = 3000

/** Missing where the page was not loaded safely, and in tests. */
const getRegistration = () => globalThis.navigator?.serviceWorker?.getRegistration()

/** Messages that the back end has this phone show. */
export const pushService = {
  /** Until it is settled, the user is on the way from where they are to where the notification leads that they tapped. */
  tapHandled: Promise.resolve(),

  /**
   * By what the back end reaches this phone; undefined as long as the user allows no notifications. Asks nobody. Where the
   * relay gives none, that is what has reached the phone until now, also while the app is closed. A relay that answers
   * later than anybody should wait may have another one: `onLate` is to ask anew; `onLost`, once the network is back.
   */
  async getToken(onLate: () => void, onLost: () => void): Promise<string | undefined> {
    if (!navigator.serviceWorker || (await browserPermissions.check('notification')) !== 'granted') {
      return undefined
    }
    const subscribed = subscribe().catch(() => {
      onLost()
      return getCurrentToken()
    })
    const token = await withTimeout(subscribeTimeout, subscribed)
    if (token) return token
    const known = await getCurrentToken()
    void subscribed.then((late) => late !== known && onLate())
    return known
  },

  /** Nothing comes to the last token any more, whatever the back end does. */
  async unsubscribe(): Promise<void> {
    await (await getSubscription())?.unsubscribe()
  },

  /** Called each time the user has changed their mind, in whatever part of the app. */
  async onPermissionChange(listener: () => void): Promise<void> {
    const status = await navigator.permissions?.query({ name: 'notifications' }).catch(() => undefined)
    status?.addEventListener('change', listener)
  },

  listen({ onPush, onTap }: Listener): void {
    if (!navigator.serviceWorker) return
    const take = async () => {
      const message = await takeTappedMessage()
      if (message) await onTap(message)
      else navigator.serviceWorker.controller?.postMessage('tapped')
    }
    navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<WorkerMessage>) => {
      if (data === 'tapped') this.tapHandled = take()
      else if ('tapped' in data) this.tapHandled = onTap(data.tapped)
      else if ('pushed' in data) onPush(data.pushed)
    })
    navigator.serviceWorker.startMessages()
    this.tapHandled = take()
  },

  async show(message: PushMessage): Promise<void> {
    const registration = await getRegistration()
    if (registration) await showPushMessage(registration, message)
  },

  /** A message was taken back, which `text` tells of where it was the newest. */
  async recallMessage(imGroupId: string, messageId: string, text: string | undefined): Promise<void> {
    const registration = await getRegistration()
    if (registration) await recallPushMessage(registration, imGroupId, messageId, text)
  },

  /** Takes the conversation's notification away, or, without one named, all. */
  async clearNotification(imGroupId?: string): Promise<void> {
    await removeSystemNotification(imGroupId && conversationTag(imGroupId))
  },
}

const getSubscription = async () => (await getRegistration())?.pushManager?.getSubscription()

async function getCurrentToken(): Promise<string> {
  const known = await getSubscription()
  return known ? JSON.stringify(known) : messagingPushToken
}

async function subscribe(): Promise<string> {
  const { pushManager } = await navigator.serviceWorker.ready
  const address: string | undefined = import.meta.env.VITE_PUSH_KEY
  const answer = address ? await fetch(address) : undefined
  if (answer && (answer.status >= 500 || (await isCaptivePortalPage(answer))))
    throw new Error('The back end is out of reach.')
  // It uses no relay.
  if (!answer?.ok) return getCurrentToken()
  const options = { userVisibleOnly: true, applicationServerKey: await answer.text() }
  const subscription = await pushManager.subscribe(options).catch(async () => {
    // There may be one for another back end, whose messages this one can't send.
    await (await pushManager.getSubscription())?.unsubscribe()
    return pushManager.subscribe(options)
  })
  return JSON.stringify(subscription)
}
