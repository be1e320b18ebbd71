/** How long the back end remembers a key. */
const keyLifetimeMs = 2 * 60_000

/**
 * A request whose response got lost keeps its key, because the back end may have run it. After a response, the same
 * request gets a new key: the user means it again.
 */
export class IdempotencyKeys {
  private readonly unansweredRequests = new Map<string, { key: string; recordedAt: number }>()

  keyFor(request: string): string {
    return this.unansweredRequests.get(request)?.key ?? crypto.randomUUID()
  }

  recordOutcome(request: string, key: string, isAnswered: boolean): void {
    const now = Date.now()
    for (const [oldRequest, { recordedAt }] of this.unansweredRequests)
      if (recordedAt < now - keyLifetimeMs) this.unansweredRequests.delete(oldRequest)
    if (isAnswered) this.unansweredRequests.delete(request)
    else this.unansweredRequests.set(request, { key, recordedAt: now })
  }
}
