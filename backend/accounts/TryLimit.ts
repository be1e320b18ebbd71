import { Refusal } from '../Refusal'

/** Lets a thing be tried so many times within some minutes, for each key on its own. */
export class TryLimit {
  /** Those that end first come first. */
  private readonly tries = new Map<string, { count: number; endsAt: number }>()

  constructor(
    private readonly most: number,
    private readonly minutes: number,
  ) {}

  /** Counts a try; refuses the one too many. */
  count(key: string): void {
    const now = Date.now()
    for (const [other, { endsAt }] of this.tries) {
      if (endsAt > now) break
      this.tries.delete(other)
    }
    const tries = this.tries.get(key) ?? { count: 0, endsAt: now + this.minutes * 60_000 }
    if (tries.count >= this.most) {
      throw new Refusal(429, 'Too many attempts. Please wait a few minutes and try again.')
    }
    tries.count++
    this.tries.set(key, tries)
  }

  forget(key: string): void {
    this.tries.delete(key)
  }
}
