import { randomInt } from 'node:crypto'
import { Refusal } from '../Refusal'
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

/** The codes that prove who reads an address's mail. Nothing is mailed here: the log shows them. */
export class VerificationCodes {
  private readonly codes
  private readonly sendLimiter = new RateLimiter(6, 10)

  constructor(store: Store) {
    this.codes = store.collection<SentCode>('verificationCodes')
  }

  /** A new code takes the place of the one before it. */
  send(email: string): void {
    const address = normalizeEmail(email)
    this.sendLimiter.countAttempt(address)
    for (const [other, { expiresAt }] of this.codes.entries())
      if (expiresAt < Date.now()) this.codes.delete(other)
    const code = String(randomInt(100_000, 1_000_000))
    this.codes.put(address, { code, expiresAt: Date.now() + codeTtlMs, misses: 0 })
    console.log(`Verification code for ${address}: ${code}`)
  }

  /** The code that would lie in this address's mailbox. */
  latestFor(email: string): string | undefined {
    return this.codes.get(normalizeEmail(email))?.code
  }

  /** Accepts each code once; refuses wrong and outdated ones. */
  redeem(email: string, code: string): void {
    const address = normalizeEmail(email)
    const sent = this.codes.get(address)
    if (!sent || sent.expiresAt < Date.now() || sent.misses >= maxWrongAttempts) {
      throw new Refusal(400, 'This verification code has expired. Please request a new one.')
    }
    if (sent.code !== code.trim()) {
      this.codes.put(address, { ...sent, misses: sent.misses + 1 })
      throw new Refusal(400, 'That code isn’t right. Please check it and try again.')
    }
    this.codes.delete(address)
  }
}

const normalizeEmail = (email: string) => email.trim().toLowerCase()
