import { randomBytes } from 'node:crypto'
import { createImError } from '../../src/platform/im/protocol'
import { fingerprint } from '../fingerprint'
import type { Collection, Store } from '../Store'

interface Token {
  userId: string
  /** When the person signed in to the app; of two devices the later one keeps the session. */
  signedInAt: number
  expiresAt: number
}

const tokenTtlMs = 24 * 3600 * 1000
/** No sign-in to the app lasts longer. */
const signInTtlMs = 401 * tokenTtlMs
/** Clients are told this long before the end. */
export const expiryWarningMs = 3600 * 1000

/** Who may log in to the messaging service, and from which device each person is. */
export class ImTokens {
  private readonly tokens: Collection<Token>
  private readonly signIns: Collection<number>
  private readonly devices: Collection<{ deviceId: string; signedInAt: number }>

  constructor(store: Store) {
    this.tokens = store.collection('im.tokens')
    this.signIns = store.collection('im.signIns')
    this.devices = store.collection('im.devices')
    for (const [id, token] of this.tokens.entries()) if (token.expiresAt < Date.now()) this.tokens.delete(id)
    for (const [id, time] of this.signIns.entries())
      if (time < Date.now() - signInTtlMs) this.signIns.delete(id)
  }

  /** `session` is the app's own credential: all tokens it gets count as the same sign-in. */
  issue(userId: string, session: string): string {
    const signedInAt = this.signIns.get(fingerprint(session)) ?? Date.now()
    this.signIns.put(fingerprint(session), signedInAt)
    const token = randomBytes(24).toString('base64url')
    this.tokens.put(fingerprint(token), { userId, signedInAt, expiresAt: Date.now() + tokenTtlMs })
    return token
  }

  /** Throws an `ImError` when the token doesn't let this person in. */
  check(userId: string, text: string): Token {
    const token = this.tokens.get(fingerprint(text))
    if (token?.userId !== userId) throw createImError('wrongToken')
    if (token.expiresAt <= Date.now()) throw createImError('tokenExpired')
    return token
  }

  /** False when the person has signed in elsewhere since. */
  claimDevice(token: Token, deviceId: string): boolean {
    const current = this.devices.get(token.userId)
    if (current && current.deviceId !== deviceId && current.signedInAt > token.signedInAt) return false
    this.devices.put(token.userId, { deviceId, signedInAt: token.signedInAt })
    return true
  }

  logOut(userId: string, text: string): void {
    this.tokens.delete(fingerprint(text))
    this.devices.delete(userId)
  }

  revokeAll(userId: string): void {
    for (const [id, token] of this.tokens.entries()) if (token.userId === userId) this.tokens.delete(id)
    this.devices.delete(userId)
  }
}
