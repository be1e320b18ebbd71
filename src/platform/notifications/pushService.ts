import { isCaptivePortalPage } from '../isCaptivePortalPage'
import { browserPermissions } from '../permissions/browserPermissions'
import type { WorkerMessage } from '../serviceWorker/notifications'
import { withTimeout } from '../withTimeout'
import { fallbackPushToken, type PushMessage } from './PushMessage'
import {
  conversationNotificationTag,
  removeRecalledFromNotification,
  showPushMessage,
} from './showPushMessage'
import { removeSystemNotifications } from './systemNotification'
import { consumeTappedPushMessage } from './tappedPushMessage'

interface Listener {
  /** Called while the app is visible. Otherwise the service worker has already shown a notification. */
  onPush(message: PushMessage): void
  /** Called after a tap on a notification, which may have started the app. Settled when its target is open. */
  onTap(message: PushMessage): Promise<void>
}

/** In ms. A browser that can't reach its push service never gives up. */
const subscribeTimeout = 3000

/** Undefined outside of secure contexts, and in tests. */
const getRegistration = () => globalThis.navigator?.serviceWorker?.getRegistration()

/** Receives push messages and manages their notifications. */
export const pushService = {
  /** Pending while the app opens the target of a tapped notification. */
  tapHandled: Promise.resolve(),

  /**
   * Returns the token by which the back end reaches this device. Undefined if notifications aren't allowed; never
   * prompts the user. If subscribing fails or takes too long, returns the previous token, which may still work. Call
   * this again after `onTokenChange` (the push service has responded late), or once the network is back after
   * `onFailure`.
   */
  async getToken(onTokenChange: () => void, onFailure: () => void): Promise<string | undefined> {
    if (!navigator.serviceWorker || (await browserPermissions.check('notification')) !== 'granted') {
      return undefined
    }
    const newToken = subscribe().catch(() => {
      onFailure()
      return getCurrentToken()
    })
    const token = await withTimeout(subscribeTimeout, newToken)
    if (token) return token
    const currentToken = await getCurrentToken()
    void newToken.then((lateToken) => {
      if (lateToken !== currentToken) onTokenChange()
    })
    return currentToken
  },

  /** Invalidates the token, so that no more messages arrive even if the back end keeps sending them. */
  async unsubscribe(): Promise<void> {
    await (await getSubscription())?.unsubscribe()
  },

  /** Calls back whenever the notification permission changes, no matter which part of the app asked for it. */
  async onPermissionChange(listener: () => void): Promise<void> {
    const status = await navigator.permissions?.query({ name: 'notifications' }).catch(() => undefined)
    status?.addEventListener('change', listener)
  },

  listen({ onPush, onTap }: Listener): void {
    if (!navigator.serviceWorker) return
    const openTappedMessage = async () => {
      const message = await consumeTappedPushMessage()
      if (message) await onTap(message)
      // If the disk was too full to save the tapped message, the service worker still has it, and sends it now.
      else navigator.serviceWorker.controller?.postMessage('tapped')
    }
    navigator.serviceWorker.addEventListener('message', ({ data }: MessageEvent<WorkerMessage>) => {
      if (data === 'tapped') this.tapHandled = openTappedMessage()
      else if ('tapped' in data) this.tapHandled = onTap(data.tapped)
      else if ('pushed' in data) onPush(data.pushed)
    })
    navigator.serviceWorker.startMessages()
    this.tapHandled = openTappedMessage()
  },

  async show(message: PushMessage): Promise<void> {
    const registration = await getRegistration()
    if (registration) await showPushMessage(registration, message)
  },

  /** Removes a recalled message from its notification. If it was the newest one, `text` replaces it there. */
  async removeRecalledMessage(imGroupId: string, messageId: string, text: string | undefined): Promise<void> {
    const registration = await getRegistration()
    if (registration) await removeRecalledFromNotification(registration, imGroupId, messageId, text)
  },

  /** Closes the conversation's notification, or all notifications if no id is given. */
  async clearNotification(imGroupId?: string): Promise<void> {
    await removeSystemNotifications(imGroupId && conversationNotificationTag(imGroupId))
  },
}

const getSubscription = async () => (await getRegistration())?.pushManager?.getSubscription()

async function getCurrentToken(): Promise<string> {
  const subscription = await getSubscription()
  return subscription ? JSON.stringify(subscription) : fallbackPushToken
}

async function subscribe(): Promise<string> {
  const { pushManager } = await navigator.serviceWorker.ready
  const keyUrl: string | undefined = import.meta.env.VITE_PUSH_KEY
  const response = keyUrl ? await fetch(keyUrl) : undefined
  if (response && (response.status >= 500 || (await isCaptivePortalPage(response))))
    throw new Error('The back end is unreachable.')
  // This back end doesn't use web push.
  if (!response?.ok) return getCurrentToken()
  const options = { userVisibleOnly: true, applicationServerKey: await response.text() }
  const subscription = await pushManager.subscribe(options).catch(async () => {
    // Replace a subscription made for another back end, because this one can't send messages to it.
    await (await pushManager.getSubscription())?.unsubscribe()
    return pushManager.subscribe(options)
  })
  return JSON.stringify(subscription)
}
