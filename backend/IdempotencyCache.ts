import type { FastifyRequest } from 'fastify'
import { fingerprint } from './fingerprint'
import type { Store } from './Store'

/** In milliseconds. */
const responseTtlMs = 2 * 60_000

/**
 * When no answer came, the app asks again under the same name. What was done under it isn't done a second time: the
 * first answer is told once more.
 */
export class IdempotencyCache {
  /** The oldest first. Of the requests nothing is kept but a fingerprint. */
  private readonly responses = new Map<string, { answer: Promise<unknown>; at: number }>()

  constructor(private readonly store: Store) {}

  async respondOnce({ body, headers, method, url }: FastifyRequest, act: () => unknown): Promise<unknown> {
    const name = headers['x-request-id']
    if (!name) return act()
    const now = Date.now()
    for (const [key, { at }] of this.responses) {
      if (at > now - responseTtlMs) break
      this.responses.delete(key)
    }
    // The name alone opens nobody else's answer.
    const key = fingerprint(JSON.stringify([name, headers.authorization, method, url, body]))
    const known = this.responses.get(key)?.answer
    const { changeCount } = this.store
    const answer = known ?? (async () => act())()
    // This answer may get lost as well: the time begins anew.
    this.responses.delete(key)
    this.responses.set(key, { answer, at: now })
    if (known) return known
    const forget = () => this.responses.delete(key)
    // Where nothing has been done, it may be otherwise by now.
    answer.then(() => this.store.changeCount === changeCount && forget(), forget)
    return answer
  }
}
