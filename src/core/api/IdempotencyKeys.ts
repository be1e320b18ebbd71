/** In milliseconds: so long the back end knows a request again. */
const keyLifetimeMs = 2 * 60_000

/**
 * Names for requests. One whose answer got lost keeps its name when the same is asked again: the back end may have done
 * it. Whoever has got an answer and asks once more means it, and gets a new one.
 */
export class IdempotencyKeys {
  private readonly unansweredRequests = new Map<string, { name: string; at: number }>()

  keyFor(asked: string): string {
    return this.unansweredRequests.get(asked)?.name ?? crypto.randomUUID()
  }

  recordOutcome(asked: string, name: string, isAnswered: boolean): void {
    const now = Date.now()
    for (const [other, { at }] of this.unansweredRequests)
      if (at < now - keyLifetimeMs) this.unansweredRequests.delete(other)
    if (isAnswered) this.unansweredRequests.delete(asked)
    else this.unansweredRequests.set(asked, { name, at: now })
  }
}
