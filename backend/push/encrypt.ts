import { createCipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto'

/** A browser's address at the relay of its maker, and the keys with which only it can read what comes there. */
export interface Subscription {
  endpoint: string
  keys: { p256dh: string; auth: string }
}

const curve = 'prime256v1'
/** In bytes: one record holds a whole message. */
const recordSize = 4096

/** What the browser will get, sealed for it alone (RFC 8291). The last two are drawn anew for each message. */
export function encrypt(
  text: string,
  { p256dh, auth }: Subscription['keys'],
  privateKey?: Buffer,
  salt = randomBytes(16),
): Buffer {
  const own = createECDH(curve)
  if (privateKey) own.setPrivateKey(privateKey)
  else own.generateKeys()
  const [theirs, ours] = [Buffer.from(p256dh, 'base64url'), own.getPublicKey()]

  const parties = Buffer.concat([Buffer.from('WebPush: info\0'), theirs, ours])
  const secret = deriveKey(own.computeSecret(theirs), Buffer.from(auth, 'base64url'), parties, 32)
  const key = deriveKey(secret, salt, 'Content-Encoding: aes128gcm\0', 16)
  const nonce = deriveKey(secret, salt, 'Content-Encoding: nonce\0', 12)

  const cipher = createCipheriv('aes-128-gcm', key, nonce)
  // The mark of the last record.
  const sealed = [cipher.update(text), cipher.update(Buffer.of(2)), cipher.final(), cipher.getAuthTag()]
  const size = Buffer.alloc(4)
  size.writeUInt32BE(recordSize)
  return Buffer.concat([salt, size, Buffer.of(ours.length), ours, ...sealed])
}

const deriveKey = (secret: Buffer, salt: Buffer, info: string | Buffer, length: number) =>
  Buffer.from(hkdfSync('sha256', secret, salt, info, length))
