import { HttpError } from '../HttpError'

/** Allows a limited number of attempts per key and time window. */
export class RateLimiter {
  /** Ordered by end of the time window. */
  private readonly attempts = new Map<string, { count: number; endsAt: number }>()

  constructor(
    private readonly maxAttempts: number,
    private readonly windowMinutes: number,
  ) {}

  /** Throws a 429 error if there were too many attempts. */
  countAttemptOrThrow(key: string): void {
    const now = Date.now()
    for (const [oldKey, { endsAt }] of this.attempts) {
      if (endsAt > now) break
      this.attempts.delete(oldKey)
    }
    const attempts = this.attempts.get(key) ?? { count: 0, endsAt: now + this.windowMinutes * 60_000 }
    if (attempts.count >= this.maxAttempts) {
      throw new HttpError(429, 'Too many attempts. Please wait a few minutes and try again.')
    }
    attempts.count++
    this.attempts.set(key, attempts)
  }

  reset(key: string): void {
    this.attempts.delete(key)
  }
}
