import { createPrivateKey, generateKeyPairSync, sign } from 'node:crypto'
import type { Store } from '../Store'
import { encryptPushMessage, type WebPushSubscription } from './encryptPushMessage'

export interface WebPushSettings {
  /** Allowed prefixes of push service URLs. Clients can register any URL, so this prevents SSRF. */
  allowedEndpoints: string[]
  /** Where push services can report problems, as "mailto:…". */
  contact: string
}

const [secondMs, hourSeconds] = [1000, 3600]
/** How long a push service stores a message for a phone that is offline. */
const ttlSeconds = 24 * hourSeconds
/** Skips an unreachable push service for this long, in ms, so that not every message waits for its timeout. */
const retryDelay = 60 * secondMs

/** Sends messages to the push services of browser vendors, which identify this back end by its VAPID key (RFC 8292). */
export class WebPushClient {
  private readonly vapidKey: JsonWebKey
  private readonly unavailableUntil = new Map<string, number>()

  /** Creates the key once and stores it, because a browser's subscription is bound to the key. */
  constructor(
    store: Store,
    private readonly settings: WebPushSettings,
  ) {
    const keys = store.collection<JsonWebKey>('push.keys')
    this.vapidKey = keys.get('own') ?? createVapidKey()
    keys.put('own', this.vapidKey)
  }

  /** The `applicationServerKey` for `PushManager.subscribe`: an uncompressed point, which starts with a 4. */
  get publicKey(): string {
    const [x, y] = [this.vapidKey.x!, this.vapidKey.y!].map((part) => Buffer.from(part, 'base64url'))
    return Buffer.concat([Buffer.of(4), x!, y!]).toString('base64url')
  }

  /** Returns whether the push service accepted the message, or "gone" if the subscription is no longer valid. */
  async send({ endpoint, keys }: WebPushSubscription, text: string): Promise<boolean | 'gone'> {
    const pushService = this.settings.allowedEndpoints.find((prefix) => endpoint.startsWith(prefix))
    if (!pushService || Date.now() < (this.unavailableUntil.get(pushService) ?? 0)) return false
    const encrypted = tryEncrypt(keys, text)
    if (!encrypted) return 'gone'
    try {
      const { ok, status } = await fetch(endpoint, {
        method: 'POST',
        headers: {
          Authorization: `vapid t=${this.createVapidToken(new URL(endpoint).origin)}, k=${this.publicKey}`,
          'Content-Encoding': 'aes128gcm',
          'Content-Type': 'application/octet-stream',
          TTL: String(ttlSeconds),
          Urgency: 'high',
        },
        body: new Uint8Array(encrypted),
        redirect: 'manual',
        signal: AbortSignal.timeout(5 * secondMs),
      })
      const hasExpired = status === 404 || status === 410
      return hasExpired ? 'gone' : ok
    } catch (error) {
      console.warn('Failed to send a push message:', error)
      this.unavailableUntil.set(pushService, Date.now() + retryDelay)
      return false
    }
  }

  private createVapidToken(audience: string): string {
    const claims = {
      aud: audience,
      exp: Math.floor(Date.now() / secondMs) + hourSeconds,
      sub: this.settings.contact,
    }
    const unsignedToken = [{ typ: 'JWT', alg: 'ES256' }, claims].map(toBase64Url).join('.')
    const key = createPrivateKey({ key: this.vapidKey, format: 'jwk' })
    const signature = sign('sha256', Buffer.from(unsignedToken), { key, dsaEncoding: 'ieee-p1363' })
    return `${unsignedToken}.${signature.toString('base64url')}`
  }
}

/** Undefined if the client registered invalid keys. */
function tryEncrypt(keys: WebPushSubscription['keys'], text: string): Buffer | undefined {
  try {
    return encryptPushMessage(text, keys)
  } catch {
    return undefined
  }
}

const createVapidKey = () =>
  generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey.export({ format: 'jwk' })

const toBase64Url = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url')
