import type { FastifyRequest } from 'fastify'
import { fingerprint } from './fingerprint'
import type { Store } from './Store'

/** In milliseconds. */
const lifetime = 2 * 60_000

/**
 * When no answer came, the app asks again under the same name. What was done under it isn't done a second time: the
 * first answer is told once more.
 */
export class Repeats {
  /** The oldest first. Of the requests nothing is kept but a fingerprint. */
  private readonly answers = new Map<string, { answer: Promise<unknown>; at: number }>()

  constructor(private readonly store: Store) {}

  async answerOnce({ body, headers, method, url }: FastifyRequest, act: () => unknown): Promise<unknown> {
    const name = headers['x-request-id']
    if (!name) return act()
    const now = Date.now()
    for (const [key, { at }] of this.answers) {
      if (at > now - lifetime) break
      this.answers.delete(key)
    }
    // The name alone opens nobody else's answer.
    const key = fingerprint(JSON.stringify([name, headers.authorization, method, url, body]))
    const known = this.answers.get(key)?.answer
    const { changes } = this.store
    const answer = known ?? (async () => act())()
    // This answer may get lost as well: the time begins anew.
    this.answers.delete(key)
    this.answers.set(key, { answer, at: now })
    if (known) return known
    const forget = () => this.answers.delete(key)
    // Where nothing has been done, it may be otherwise by now.
    answer.then(() => this.store.changes === changes && forget(), forget)
    return answer
  }
}
