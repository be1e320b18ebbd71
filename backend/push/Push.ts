import { parseJsonObject, recordOf, required, strictly, text } from '../../src/core/json/Codec'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { Accounts } from '../accounts/Accounts'
import { imUserId } from '../messaging/imUserId'
import type { Messaging } from '../messaging/Messaging'
import type { Collection, Store } from '../Store'
import { WebPushClient, type WebPushSettings } from './WebPushClient'

interface PushRegistration {
  /** As the app has it: the browser's subscription in JSON, or `overMessaging`. */
  token: string
  language: string
  /** The sign-in that has registered it. */
  session: string
}

const Subscription = strictly(
  recordOf({
    endpoint: required(text),
    keys: required(strictly(recordOf({ p256dh: required(text), auth: required(text) }))),
  }),
)

/** Tells people's phones of what has happened. Each person has one: the one on which they signed in last. */
export class Push {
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

  register(userId: string, phone: PushRegistration): void {
    // Somebody else may have had it before, and gone without a word.
    for (const [id, { token }] of this.registrations.entries()) {
      if (id !== userId && token === phone.token && Subscription.read(parseJsonObject(token)))
        this.registrations.delete(id)
    }
    this.registrations.put(userId, phone)
  }

  /** An earlier phone of the person may sign out later. */
  unregister(userId: string, session: string): void {
    if (this.registrations.get(userId)?.session === session) this.registrations.delete(userId)
  }

  /** Undefined when the person is not to be told of anything. */
  languageOf(userId: string): string | undefined {
    return this.registrationOf(userId)?.language
  }

  /** By the relay, or else over the connection that the app has while it is open: one way, so that it comes once. */
  async send(userId: string, message: PushMessage): Promise<void> {
    const phone = this.registrationOf(userId)
    if (!phone) return
    const subscription = Subscription.read(parseJsonObject(phone.token))
    const outcome = subscription && (await this.webPush.send(subscription, JSON.stringify(message)))
    if (outcome === 'gone' && this.registrations.get(userId)?.token === phone.token)
      this.registrations.delete(userId)
    if (outcome !== true) this.messaging.sendPush(imUserId(userId), message)
  }

  private registrationOf(userId: string): PushRegistration | undefined {
    const phone = this.registrations.get(userId)
    return phone && this.accounts.isSignedIn(phone.session) ? phone : undefined
  }
}
