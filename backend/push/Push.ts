import { objectIn, recordOf, required, strictly, text } from '../../src/core/json/Codec'
import type { PushMessage } from '../../src/platform/notifications/PushMessage'
import type { Accounts } from '../accounts/Accounts'
import { imUserId } from '../messaging/credentials'
import type { Messaging } from '../messaging/Messaging'
import type { Collection, Store } from '../Store'
import { Relay, type RelaySettings } from './Relay'

interface Phone {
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
  readonly relay: Relay
  private readonly phones: Collection<Phone>

  constructor(
    store: Store,
    settings: RelaySettings,
    private readonly accounts: Accounts,
    private readonly messaging: Messaging,
  ) {
    this.relay = new Relay(store, settings)
    this.phones = store.collection('push.phones')
  }

  register(userId: string, phone: Phone): void {
    // Somebody else may have had it before, and gone without a word.
    for (const [id, { token }] of this.phones.entries()) {
      if (id !== userId && token === phone.token && Subscription.read(objectIn(token))) this.phones.delete(id)
    }
    this.phones.put(userId, phone)
  }

  /** An earlier phone of the person may sign out later. */
  withdraw(userId: string, session: string): void {
    if (this.phones.get(userId)?.session === session) this.phones.delete(userId)
  }

  /** Undefined when the person is not to be told of anything. */
  languageOf(userId: string): string | undefined {
    return this.phoneOf(userId)?.language
  }

  /** By the relay, or else over the connection that the app has while it is open: one way, so that it comes once. */
  async send(userId: string, message: PushMessage): Promise<void> {
    const phone = this.phoneOf(userId)
    if (!phone) return
    const subscription = Subscription.read(objectIn(phone.token))
    const outcome = subscription && (await this.relay.send(subscription, JSON.stringify(message)))
    if (outcome === 'gone' && this.phones.get(userId)?.token === phone.token) this.phones.delete(userId)
    if (outcome !== true) this.messaging.push(imUserId(userId), message)
  }

  private phoneOf(userId: string): Phone | undefined {
    const phone = this.phones.get(userId)
    return phone && this.accounts.isSignedIn(phone.session) ? phone : undefined
  }
}
