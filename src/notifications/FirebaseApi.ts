import { ApiProvider } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { eventBus } from '../core/EventBus'
import { Global } from '../core/environment/Global'
import { AgoraMessageEvent } from '../core/events/AgoraMessageEvent'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { onReconnect } from '../core/onReconnect'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { assistantId } from '../model/message/GroupChatMentionUserModel'
import { parseMessageFields } from '../model/message/parseMessage'
import { clearPushToken, setPushToken } from '../model/pushCalls'
import { im } from '../platform/im/im'
import { isCaptivePortalPage } from '../platform/isCaptivePortalPage'
import type { PushMessage } from '../platform/notifications/PushMessage'
import { pushService } from '../platform/notifications/pushService'
import { browserPermissions } from '../platform/permissions/browserPermissions'
import { retryWhenConnected } from './handlers/retryWhenConnected'

/** They know the conversations and games, which the sign-in page can do without. */
const loadHandlers = async () => (await import('./handlers/notificationHandlers')).notificationHandlers

/** Messages that are pushed to this phone: who gets them, and where a tap on them leads. */
class PushNotifications {
  /** What the back end reaches this phone by; undefined while the user allows no notifications. */
  pushToken: string | undefined
  private isListening = false
  /** Waits for the network as long as the relay or the back end has not answered. */
  private stopWaitingForNetwork = () => {}

  /** Nothing happens when it has been called before. */
  initNotifications(): void {
    if (this.isListening) return
    this.isListening = true
    pushService.listen({
      onPush: (message) => void this.handleReceived(message),
      onTap: (message) => this.handleMessage(message),
    })
    im.setHandlers('push', 'notifications', { received: (message) => void this.handleReceived(message) })
    void pushService.onPermissionChange(() => void this.initToServerFCMToken())
    this.schedulePermissionRequest()
  }

  /** Whoever has written something wants to hear of the answer; whoever a friend has written to, of what follows. */
  private schedulePermissionRequest(): void {
    const ask = () => void browserPermissions.request('notification').then(() => this.initToServerFCMToken())
    const stopWaiting = eventBus.on(AgoraMessageEvent, ({ message }) => {
      const isWriting = message.direction === 'send' && navigator.userActivation?.isActive
      const isByFriend = !message.isRead && parseMessageFields(message)?.sender_user?.id !== assistantId
      if (!isByFriend && !isWriting) return
      stopWaiting()
      if (isWriting) ask()
      // Browsers want a tap before the question.
      else addEventListener('click', ask, { once: true, capture: true })
    })
  }

  /** Names this phone to the back end, with the language in which it is to be told; for whoever is signed in. */
  async initToServerFCMToken(): Promise<void> {
    const storage = locator.find(StorageService)
    const isSignedIn = () => Boolean(storage.getLoginData().access_token)
    const again = () => void this.initToServerFCMToken()
    const askLater = () => {
      this.stopWaitingForNetwork()
      this.stopWaitingForNetwork = onReconnect(again)
    }
    this.stopWaitingForNetwork()
    if (!isSignedIn()) return
    try {
      // Each time: the last one is worth nothing once the user has forbidden notifications, though they allow them again.
      this.pushToken = await pushService.getToken(again, askLater)
    } catch (error) {
      inAppLogUtil.logError(`The phone gets no push messages: ${error}`)
    }
    if (!this.pushToken || !isSignedIn()) return
    const language = storage.getLanguage() || 'en'
    const reply = await ask(setPushToken, { firebase_token: this.pushToken, language_code: language })
    if (!isFinalResponse(reply)) askLater()
  }

  /** Nothing more is to arrive for the user whose authorization this was. */
  async cleanFcmToken(authorization: string): Promise<void> {
    if (!authorization) return
    const headers = { ...locator.find(ApiProvider).requestHeaders(), Authorization: authorization }
    const address = Global.globalBaseUrl + clearPushToken.path
    const reply = await fetch(address, { headers, keepalive: true }).catch(() => undefined)
    // A session that has expired gets no messages either.
    if ((reply?.ok && !(await isCaptivePortalPage(reply))) || reply?.status === 401) return
    this.pushToken = undefined
    await pushService.unsubscribe()
    // Somebody else may have signed in while the back end took its time.
    await this.initToServerFCMToken()
  }

  /** A notification was tapped. */
  async handleMessage(message: PushMessage): Promise<void> {
    const handlers = await loadHandlers().catch(() => undefined)
    // The network may still be waking up.
    if (!handlers) return retryWhenConnected(() => this.handleMessage(message))
    await handlers.get(message.data?.type)?.handleNotificationClick(message)
  }

  /** The app is open, though perhaps not in sight. */
  private async handleReceived(message: PushMessage): Promise<void> {
    if (!message.notification || !locator.find(ApiProvider).token) return
    const handler = (await loadHandlers()).get(message.data?.type)
    if (handler?.handleNotificationReceived(message)) void pushService.show(message)
  }
}

export const FirebaseApi = new PushNotifications()
