import { randomInt } from 'node:crypto'
import { HttpError } from '../HttpError'
import type { Store } from '../Store'
import { RateLimiter } from './RateLimiter'

interface SentCode {
  code: string
  expiresAt: number
  /** Wrong codes typed so far. */
  misses: number
}

const codeTtlMs = 10 * 60_000
const maxWrongAttempts = 5
const [maxSentCodes, sendWindowMinutes] = [6, 10]

/** Codes that prove access to an email address. The demo back end logs them instead of sending emails. */
export class VerificationCodes {
  private readonly codes
  private readonly sendLimiter = new RateLimiter(maxSentCodes, sendWindowMinutes)

  constructor(store: Store) {
    this.codes = store.collection<SentCode>('verificationCodes')
  }

  /** Replaces the previous code for this address. */
  send(email: string): void {
    const normalizedEmail = normalizeEmail(email)
    this.sendLimiter.countAttemptOrThrow(normalizedEmail)
    for (const [otherEmail, { expiresAt }] of this.codes.entries())
      if (expiresAt < Date.now()) this.codes.delete(otherEmail)
    const code = String(randomInt(100_000, 1_000_000))
    this.codes.put(normalizedEmail, { code, expiresAt: Date.now() + codeTtlMs, misses: 0 })
    console.log(`Verification code for ${normalizedEmail}: ${code}`)
  }

  /** For `/dev/verification-code`, the fake mailbox. */
  latestFor(email: string): string | undefined {
    return this.codes.get(normalizeEmail(email))?.code
  }

  /** Throws if the code is wrong or expired. Each code works once. */
  redeem(email: string, code: string): void {
    const normalizedEmail = normalizeEmail(email)
    const sent = this.codes.get(normalizedEmail)
    if (!sent || sent.expiresAt < Date.now() || sent.misses >= maxWrongAttempts) {
      throw new HttpError(400, 'This verification code has expired. Please request a new one.')
    }
    if (sent.code !== code.trim()) {
      this.codes.put(normalizedEmail, { ...sent, misses: sent.misses + 1 })
      throw new HttpError(400, 'That code isn’t right. Please check it and try again.')
    }
    this.codes.delete(normalizedEmail)
  }
}

const normalizeEmail = (email: string) => email.trim().toLowerCase()
