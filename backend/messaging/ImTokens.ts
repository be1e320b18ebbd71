import { randomBytes } from 'node:crypto'
import { createImError } from '../../src/platform/im/protocol'
import type { Collection, Store } from '../Store'
import { sha256Hex } from '../sha256Hex'

interface Token {
  userId: string
  /** When the user signed in to the app. The device with the latest sign-in gets the session. */
  signedInAt: number
  expiresAt: number
}

const dayMs = 24 * 3600 * 1000
const tokenTtlMs = dayMs
/** Has to outlast a sign-in to the app (400 days). */
const signInTtlMs = 401 * dayMs
/** Clients are warned this long before their token expires. */
export const tokenExpiryWarningMs = 3600 * 1000

/** Login tokens for the messaging service, and the one device on which each user may be signed in. */
export class ImTokens {
  private readonly tokens: Collection<Token>
  private readonly signIns: Collection<number>
  private readonly devices: Collection<{ deviceId: string; signedInAt: number }>

  constructor(store: Store) {
    this.tokens = store.collection('im.tokens')
    this.signIns = store.collection('im.signIns')
    this.devices = store.collection('im.devices')
    for (const [id, token] of this.tokens.entries()) if (token.expiresAt < Date.now()) this.tokens.delete(id)
    for (const [id, signedInAt] of this.signIns.entries())
      if (signedInAt < Date.now() - signInTtlMs) this.signIns.delete(id)
  }

  /** `authorization` is the header of the app's request. All tokens issued for the same one count as one sign-in. */
  issueToken(userId: string, authorization: string): string {
    const signedInAt = this.signIns.get(sha256Hex(authorization)) ?? Date.now()
    this.signIns.put(sha256Hex(authorization), signedInAt)
    const token = randomBytes(24).toString('base64url')
    this.tokens.put(sha256Hex(token), { userId, signedInAt, expiresAt: Date.now() + tokenTtlMs })
    return token
  }

  /** Throws an `ImError` if the token is unknown, expired or issued to another user. */
  verifyToken(userId: string, rawToken: string): Token {
    const token = this.tokens.get(sha256Hex(rawToken))
    if (token?.userId !== userId) throw createImError('wrongToken')
    if (token.expiresAt <= Date.now()) throw createImError('tokenExpired')
    return token
  }

  /**
   * Makes this the user's only device. Returns false if the user has signed in on another one since the token's
   * sign-in.
   */
  claimDevice(token: Token, deviceId: string): boolean {
    const current = this.devices.get(token.userId)
    const isOtherDevice = current !== undefined && current.deviceId !== deviceId
    if (isOtherDevice && current.signedInAt > token.signedInAt) return false
    this.devices.put(token.userId, { deviceId, signedInAt: token.signedInAt })
    return true
  }

  /** Remembers the device, so that an older one can't log in again with its token. */
  logOut(rawToken: string): void {
    this.tokens.delete(sha256Hex(rawToken))
  }

  revokeAll(userId: string): void {
    for (const [id, token] of this.tokens.entries()) if (token.userId === userId) this.tokens.delete(id)
    this.devices.delete(userId)
  }
}
