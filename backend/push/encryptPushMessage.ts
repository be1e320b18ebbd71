import { createCipheriv, createECDH, hkdfSync, randomBytes } from 'node:crypto'

/** A browser's push subscription. Only that browser can decrypt messages encrypted with its keys. */
export interface WebPushSubscription {
  endpoint: string
  keys: { p256dh: string; auth: string }
}

const curve = 'prime256v1'
/** In bytes. The whole message must fit into one record. */
const recordSize = 4096

/** Encrypts a push message for one browser (RFC 8291). Only tests pass a fixed `privateKey` and `salt`. */
export function encryptPushMessage(
  text: string,
  { p256dh, auth }: WebPushSubscription['keys'],
  privateKey?: Buffer,
  salt = randomBytes(16),
): Buffer {
  const ecdh = createECDH(curve)
  if (privateKey) ecdh.setPrivateKey(privateKey)
  else ecdh.generateKeys()
  const [browserPublicKey, publicKey] = [Buffer.from(p256dh, 'base64url'), ecdh.getPublicKey()]

  const keyInfo = Buffer.concat([Buffer.from('WebPush: info\0'), browserPublicKey, publicKey])
  const secret = deriveKey(ecdh.computeSecret(browserPublicKey), Buffer.from(auth, 'base64url'), keyInfo, 32)
  const key = deriveKey(secret, salt, 'Content-Encoding: aes128gcm\0', 16)
  const nonce = deriveKey(secret, salt, 'Content-Encoding: nonce\0', 12)

  const cipher = createCipheriv('aes-128-gcm', key, nonce)
  // A 2 marks the end of the last record.
  const encrypted = [cipher.update(text), cipher.update(Buffer.of(2)), cipher.final(), cipher.getAuthTag()]
  const recordSizeBytes = Buffer.alloc(4)
  recordSizeBytes.writeUInt32BE(recordSize)
  return Buffer.concat([salt, recordSizeBytes, Buffer.of(publicKey.length), publicKey, ...encrypted])
}

const deriveKey = (secret: Buffer, salt: Buffer, info: string | Buffer, length: number) =>
  Buffer.from(hkdfSync('sha256', secret, salt, info, length))
