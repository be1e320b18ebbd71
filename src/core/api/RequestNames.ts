/** In milliseconds: so long the back end knows a request again. */
const memoryOfRequests = 2 * 60_000

/**
 * Names for requests. One whose answer got lost keeps its name when the same is asked again: the back end may have done
 * it. Whoever has got an answer and asks once more means it, and gets a new one.
 */
export class RequestNames {
  private readonly unanswered = new Map<string, { name: string; at: number }>()

  nameFor(asked: string): string {
    return this.unanswered.get(asked)?.name ?? crypto.randomUUID()
  }

  note(asked: string, name: string, isAnswered: boolean): void {
    const now = Date.now()
    for (const [other, { at }] of this.unanswered)
      if (at < now - memoryOfRequests) this.unanswered.delete(other)
    if (isAnswered) this.unanswered.delete(asked)
    else this.unanswered.set(asked, { name, at: now })
  }
}
