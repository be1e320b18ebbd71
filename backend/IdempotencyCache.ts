import type { FastifyRequest } from 'fastify'
import type { Store } from './Store'
import { sha256Hex } from './sha256Hex'

const responseTtlMs = 2 * 60_000

/**
 * Runs requests with the same idempotency key (`x-request-id`) only once. When the app retries because the response got
 * lost, the first response is sent again.
 */
export class IdempotencyCache {
  /** Least recently used first. The keys are hashes, so that no request bodies or tokens stay in memory. */
  private readonly responses = new Map<string, { response: Promise<unknown>; lastUsedAt: number }>()

  constructor(private readonly store: Store) {}

  async respondOnce({ body, headers, method, url }: FastifyRequest, handle: () => unknown): Promise<unknown> {
    const requestId = headers['x-request-id']
    if (!requestId) return handle()
    const now = Date.now()
    for (const [key, { lastUsedAt }] of this.responses) {
      if (lastUsedAt > now - responseTtlMs) break
      this.responses.delete(key)
    }
    // The hash includes the bearer token, so that a user who knows another user's request id can't get the response.
    const key = sha256Hex(JSON.stringify([requestId, headers.authorization, method, url, body]))
    const cached = this.responses.get(key)?.response
    const { changeCount } = this.store
    const response = cached ?? (async () => handle())()
    // Restart the TTL, because this response may get lost, too.
    this.responses.delete(key)
    this.responses.set(key, { response, lastUsedAt: now })
    if (cached) return cached
    const evict = () => this.responses.delete(key)
    // Don't keep errors, or responses of requests that changed nothing: a retry may have a different result by then.
    const evictIfNothingChanged = () => {
      if (this.store.changeCount === changeCount) evict()
    }
    response.then(evictIfNothingChanged, evict)
    return response
  }
}
