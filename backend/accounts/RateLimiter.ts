import { Refusal } from '../Refusal'

/** Lets a thing be tried so many times within some minutes, for each key on its own. */
export class RateLimiter {
  /** Those that end first come first. */
  private readonly attempts = new Map<string, { count: number; endsAt: number }>()

  constructor(
    private readonly maxAttempts: number,
    private readonly windowMinutes: number,
  ) {}

  /** Counts a try; refuses the one too many. */
  countAttempt(key: string): void {
    const now = Date.now()
    for (const [other, { endsAt }] of this.attempts) {
      if (endsAt > now) break
      this.attempts.delete(other)
    }
    const tries = this.attempts.get(key) ?? { count: 0, endsAt: now + this.windowMinutes * 60_000 }
    if (tries.count >= this.maxAttempts) {
      throw new Refusal(429, 'Too many attempts. Please wait a few minutes and try again.')
    }
    tries.count++
    this.attempts.set(key, tries)
  }

  reset(key: string): void {
    this.attempts.delete(key)
  }
}
