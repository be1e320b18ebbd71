import { ApiProvider } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isRetryable } from '../core/api/isRetryable'
import { eventBus } from '../core/EventBus'
import { Global } from '../core/environment/Global'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { retryOnReconnect } from '../core/retryOnReconnect'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { assistantId } from '../model/message/GroupChatMentionUserModel'
import { parseMessageFields } from '../model/message/parseMessage'
import { clearPushToken, setPushToken } from '../model/pushEndpoints'
import { messagingClient } from '../platform/im/messagingClient'
import { isCaptivePortalPage } from '../platform/isCaptivePortalPage'
import type { PushMessage } from '../platform/notifications/PushMessage'
import { pushService } from '../platform/notifications/pushService'
import { browserPermissions } from '../platform/permissions/browserPermissions'
import { retryTapWhenConnected } from './handlers/retryTapWhenConnected'

/** Lazy-loaded, because the handlers import conversations and games, which the sign-in page doesn't need. */
const loadHandlers = async () => (await import('./handlers/notificationHandlers')).notificationHandlers

/** Push notifications: registers this phone with the back end, and handles messages and taps. */
class PushNotifications {
  /** Identifies this phone to the back end. Undefined while notifications aren't allowed. */
  pushToken: string | undefined
  private isListening = false
  /** Cancels the retry after the push service or the back end didn't respond. */
  private cancelRetry = () => {}

  /** Does nothing if it has been called before. */
  initNotifications(): void {
    if (this.isListening) return
    this.isListening = true
    pushService.listen({
      onPush: (message) => void this.handleReceived(message),
      onTap: (message) => this.handleMessage(message),
    })
    messagingClient.setHandlers('push', 'notifications', {
      received: (message) => void this.handleReceived(message),
    })
    void pushService.onPermissionChange(() => void this.initToServerFCMToken())
    this.schedulePermissionRequest()
  }

  /**
   * Asks for permission when notifications become useful: after the user's first message, or the first one from another
   * member.
   */
  private schedulePermissionRequest(): void {
    const requestPermission = () =>
      void browserPermissions.request('notification').then(() => this.initToServerFCMToken())
    const unsubscribe = eventBus.on(AgoraMessageEvent, ({ message }) => {
      const wasJustSentByUser = message.direction === 'send' && navigator.userActivation?.isActive
      const isFromMember = !message.isRead && parseMessageFields(message)?.sender_user?.id !== assistantId
      if (!isFromMember && !wasJustSentByUser) return
      unsubscribe()
      if (wasJustSentByUser) requestPermission()
      // Browsers only show the permission prompt after a user gesture.
      else addEventListener('click', requestPermission, { once: true, capture: true })
    })
  }

  /** Registers this phone for push notifications to the signed-in user, in their language. */
  async initToServerFCMToken(): Promise<void> {
    const storage = locator.find(StorageService)
    const isSignedIn = () => Boolean(storage.getLoginData().access_token)
    const retry = () => void this.initToServerFCMToken()
    const retryWhenOnline = () => {
      this.cancelRetry()
      this.cancelRetry = retryOnReconnect(retry)
    }
    this.cancelRetry()
    if (!isSignedIn()) return
    try {
      // Gets the token every time, because it becomes invalid when the user blocks notifications, even if they allow
      // them again.
      this.pushToken = await pushService.getToken(retry, retryWhenOnline)
    } catch (error) {
      inAppLogUtil.logError(`Getting a push token failed: ${error}`)
    }
    if (!this.pushToken || !isSignedIn()) return
    const language = storage.getLanguage() || 'en'
    const response = await ask(setPushToken, { firebase_token: this.pushToken, language_code: language })
    if (isRetryable(response)) retryWhenOnline()
  }

  /** Stops push notifications for the user with this authorization. */
  async cleanFcmToken(authorization: string): Promise<void> {
    if (!authorization) return
    const headers = { ...locator.find(ApiProvider).requestHeaders(), Authorization: authorization }
    const url = Global.globalBaseUrl + clearPushToken.path
    const response = await fetch(url, { headers, keepalive: true }).catch(() => undefined)
    const isCleared = response?.ok && !(await isCaptivePortalPage(response))
    // An expired session doesn't get push notifications, either.
    const hasSessionExpired = response?.status === 401
    if (isCleared || hasSessionExpired) return
    // The back end would keep sending notifications to this phone, so make the token invalid.
    this.pushToken = undefined
    await pushService.unsubscribe()
    // Another user may have signed in during the request.
    await this.initToServerFCMToken()
  }

  /** Runs when the user taps a notification. */
  async handleMessage(message: PushMessage): Promise<void> {
    const handlers = await loadHandlers().catch(() => undefined)
    // Right after the phone wakes up, the network may not be ready yet.
    if (!handlers) return retryTapWhenConnected(() => this.handleMessage(message))
    await handlers.get(message.data?.type)?.handleNotificationClick(message)
  }

  /** Runs when a message arrives while the app is open, visible or not. */
  private async handleReceived(message: PushMessage): Promise<void> {
    if (!message.notification || !locator.find(ApiProvider).token) return
    const handler = (await loadHandlers()).get(message.data?.type)
    if (handler?.handleNotificationReceived(message)) void pushService.show(message)
  }
}

export const FirebaseApi = new PushNotifications()
