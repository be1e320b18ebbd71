import { parseJsonObject, recordOf, required, strictly, text } from '../../src/core/json/Codec'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { Accounts } from '../accounts/Accounts'
import { imUserId } from '../messaging/imUserId'
import type { Messaging } from '../messaging/Messaging'
import type { Collection, Store } from '../Store'
import { WebPushClient, type WebPushSettings } from './WebPushClient'

interface PushRegistration {
  /** The browser's push subscription as JSON, or `fallbackPushToken`. */
  token: string
  language: string
  /** Id of the session that registered the token. */
  session: string
}

const Subscription = strictly(
  recordOf({
    endpoint: required(text),
    keys: required(strictly(recordOf({ p256dh: required(text), auth: required(text) }))),
  }),
)

/** Sends push notifications. Each user gets them on one phone only, the one that was registered last. */
export class PushNotifications {
  readonly webPush: WebPushClient
  private readonly registrations: Collection<PushRegistration>

  constructor(
    store: Store,
    settings: WebPushSettings,
    private readonly accounts: Accounts,
    private readonly messaging: Messaging,
  ) {
    this.webPush = new WebPushClient(store, settings)
    this.registrations = store.collection('push.phones')
  }

  register(userId: string, registration: PushRegistration): void {
    // The browser may still be registered for another user who didn't sign out. Only subscriptions identify a browser:
    // `fallbackPushToken` is the same everywhere.
    for (const [id, { token }] of this.registrations.entries()) {
      if (id !== userId && token === registration.token && Subscription.read(parseJsonObject(token)))
        this.registrations.delete(id)
    }
    this.registrations.put(userId, registration)
  }

  /** Does nothing if the user has signed in on another phone since. */
  unregister(userId: string, session: string): void {
    if (this.registrations.get(userId)?.session === session) this.registrations.delete(userId)
  }

  /** Undefined if the user gets no notifications. */
  languageOf(userId: string): string | undefined {
    return this.registrationOf(userId)?.language
  }

  /** Uses web push if possible, otherwise the connection of the open app. Never both, to avoid duplicates. */
  async send(userId: string, message: PushMessage): Promise<void> {
    const registration = this.registrationOf(userId)
    if (!registration) return
    const subscription = Subscription.read(parseJsonObject(registration.token))
    const outcome = subscription && (await this.webPush.send(subscription, JSON.stringify(message)))
    if (outcome === 'gone' && this.registrations.get(userId)?.token === registration.token)
      this.registrations.delete(userId)
    if (outcome !== true) this.messaging.sendPush(imUserId(userId), message)
  }

  private registrationOf(userId: string): PushRegistration | undefined {
    const registration = this.registrations.get(userId)
    return registration && this.accounts.isSignedIn(registration.session) ? registration : undefined
  }
}
