import { isCaptivePortalPage } from '../../../platform/isCaptivePortalPage'
import { ApiProvider } from '../../ApiProvider'
import { Global } from '../../environment/Global'
import { inAppLogUtil } from '../../inAppLogUtil'
import type { Shape } from '../../json/Codec'
import { locator } from '../../ServiceLocator'
import { buildPathAndFields } from '../buildPathAndFields'
import type { Endpoint, EndpointRequest } from '../endpoint'
import { type SseEvent, SseTransformer } from './SseTransformer'

export interface StreamListener {
  /** The response has started. The first events may take a while. */
  onOpen(): void
  /** In the order in which they were sent. Events that arrive close together come as one batch. */
  onEvents(events: SseEvent[]): void
  /** The request failed or the stream broke off. `isRefused` means that a retry won't help. */
  onError(failure: { isRefused: boolean }): void
  /** The response is complete. */
  onEnd(): void
}

/** In ms: until the response starts, and between two chunks. */
const streamTimeouts = { response: 160_000, idle: 600_000 }
/** Batches events, because they can arrive faster than a slow phone can render them. */
const batchDelay = 40

const gatewayErrors = [502, 503, 504]

/** True if the back end itself rejected the request, false if it's unreachable behind its gateway. */
export const isRejectedByBackend = (status: number | undefined): boolean =>
  status !== undefined && status !== 200 && !gatewayErrors.includes(status)

/** A request with a streamed response. Calls exactly one of `onError` and `onEnd`, unless it's cancelled. */
export class StreamRequest {
  private readonly abortController = new AbortController()

  cancel(): void {
    this.abortController.abort('cancelled')
  }

  async sendRequest<RequestShape extends Shape>(
    endpoint: Endpoint<RequestShape>,
    request: EndpointRequest<RequestShape>,
    listener: StreamListener,
  ): Promise<void> {
    const { signal } = this.abortController
    let status: number | undefined
    try {
      const response = await this.withTimeout(streamTimeouts.response, this.fetchStream(endpoint, request))
      status = response.status
      const isCaptivePortal = await this.withTimeout(streamTimeouts.idle, isCaptivePortalPage(response))
      if (status !== 200 || !response.body || isCaptivePortal) {
        throw new Error(`badResponse: ${status}`)
      }
      signal.throwIfAborted()
      listener.onOpen()
      await this.readEvents(response.body, (events) => listener.onEvents(events))
    } catch (error) {
      if (signal.reason === 'cancelled') return
      inAppLogUtil.logError(`${endpoint.path}: ${error}`)
      listener.onError({ isRefused: isRejectedByBackend(status) })
      return
    }
    if (!signal.aborted) listener.onEnd()
  }

  private fetchStream<RequestShape extends Shape>(
    endpoint: Endpoint<RequestShape>,
    request: EndpointRequest<RequestShape>,
  ): Promise<Response> {
    const target = buildPathAndFields(endpoint, request)
    if (!target) return Promise.resolve(new Response(undefined, { status: 404 }))
    const headers = new Headers(locator.find(ApiProvider).requestHeaders())
    if (!headers.get('Authorization')) headers.delete('Authorization')
    const hasBody = Object.keys(target.otherFields).length > 0
    if (hasBody) headers.set('Content-Type', 'application/json; charset=utf-8')
    return fetch(Global.globalBaseUrl + target.url, {
      method: endpoint.method,
      headers,
      body: hasBody ? JSON.stringify(target.otherFields) : null,
      signal: this.abortController.signal,
    })
  }

  private async readEvents(
    body: ReadableStream<Uint8Array>,
    onEvents: (events: SseEvent[]) => void,
  ): Promise<void> {
    const reader = body.getReader()
    const transformer = new SseTransformer()
    let pendingEvents: SseEvent[] = []
    let timer: ReturnType<typeof setTimeout> | undefined
    const flushEvents = () => {
      clearTimeout(timer)
      timer = undefined
      if (pendingEvents.length > 0 && !this.abortController.signal.aborted) onEvents(pendingEvents)
      pendingEvents = []
    }
    try {
      for (;;) {
        const { done, value } = await this.withTimeout(streamTimeouts.idle, reader.read())
        this.abortController.signal.throwIfAborted()
        pendingEvents.push(...(done ? transformer.flush() : transformer.decode(value)))
        if (done) return
        timer ??= setTimeout(flushEvents, batchDelay)
      }
    } finally {
      flushEvents()
    }
  }

  private async withTimeout<T>(timeoutMs: number, promise: Promise<T>): Promise<T> {
    const timer = setTimeout(() => this.abortController.abort('too slow'), timeoutMs)
    try {
      return await promise
    } finally {
      clearTimeout(timer)
    }
  }
}
