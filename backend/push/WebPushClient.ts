import { createPrivateKey, generateKeyPairSync, sign } from 'node:crypto'
import type { Store } from '../Store'
import { encrypt, type Subscription } from './encrypt'

export interface WebPushSettings {
  /** How the addresses begin to which messages may be sent: a browser names its own, and could name any. */
  allowedEndpoints: string[]
  /** Whom a relay can turn to when something is wrong with the messages, as "mailto:…". */
  contact: string
}

const [second, hour] = [1000, 3600]
/** In seconds: for so long, a relay waits for a phone that is out of reach. */
const ttlSeconds = 24 * hour
/** In milliseconds, after a relay could not be reached: nobody's messages are to wait for it in vain. */
const retryDelay = 60 * second

/** The way to the relays of the browsers' makers, which know this back end by its key (RFC 8292). */
export class WebPushClient {
  private readonly vapidKey: JsonWebKey
  private readonly unavailableUntil = new Map<string, number>()

  /** The key is made at the first start, and kept: browsers accept messages from its owner only. */
  constructor(
    store: Store,
    private readonly settings: WebPushSettings,
  ) {
    const keys = store.collection<JsonWebKey>('push.keys')
    this.vapidKey = keys.get('own') ?? createVapidKey()
    keys.put('own', this.vapidKey)
  }

  /** As browsers want it. */
  get publicKey(): string {
    const [x, y] = [this.vapidKey.x!, this.vapidKey.y!].map((part) => Buffer.from(part, 'base64url'))
    return Buffer.concat([Buffer.of(4), x!, y!]).toString('base64url')
  }

  /** Whether the relay took it over; "gone" when the browser no longer listens there. */
  async send({ endpoint, keys }: Subscription, text: string): Promise<boolean | 'gone'> {
    const relay = this.settings.allowedEndpoints.find((start) => endpoint.startsWith(start))
    if (!relay || Date.now() < (this.unavailableUntil.get(relay) ?? 0)) return false
    const sealed = tryEncrypt(keys, text)
    if (!sealed) return 'gone'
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
        body: new Uint8Array(sealed),
        redirect: 'manual',
        signal: AbortSignal.timeout(5 * second),
      })
      return status === 404 || status === 410 ? 'gone' : ok
    } catch (error) {
      console.warn('A push message did not go out:', error)
      this.unavailableUntil.set(relay, Date.now() + retryDelay)
      return false
    }
  }

  private createVapidToken(audience: string): string {
    const claims = { aud: audience, exp: Math.floor(Date.now() / second) + hour, sub: this.settings.contact }
    const said = [{ typ: 'JWT', alg: 'ES256' }, claims].map(toBase64Url).join('.')
    const key = createPrivateKey({ key: this.vapidKey, format: 'jwk' })
    const signature = sign('sha256', Buffer.from(said), { key, dsaEncoding: 'ieee-p1363' })
    return `${said}.${signature.toString('base64url')}`
  }
}

/** Undefined when no browser has such keys: whoever registered them made them up. */
function tryEncrypt(keys: Subscription['keys'], text: string): Buffer | undefined {
  try {
    return encrypt(text, keys)
  } catch {
    return undefined
  }
}

const createVapidKey = () =>
  generateKeyPairSync('ec', { namedCurve: 'P-256' }).privateKey.export({ format: 'jwk' })

const toBase64Url = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url')
