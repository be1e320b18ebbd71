import { isCaptivePortalPage } from '../../../platform/isCaptivePortalPage'
import { ApiProvider } from '../../ApiProvider'
import { Global } from '../../environment/Global'
import { inAppLogUtil } from '../../inAppLogUtil'
import type { Shape } from '../../json/Codec'
import { locator } from '../../ServiceLocator'
import { buildRequestPath } from '../buildRequestPath'
import type { Endpoint, EndpointRequest } from '../endpoint'
import { type SseEvent, SseTransformer } from './SseTransformer'

export interface StreamListener {
  /** The back end answers; the first words may take a while. */
  onOpen(): void
  /** In the order in which they were sent; those that arrive nearly together come together. */
  onEvents(events: SseEvent[]): void
  /** It could not be had, or it broke off: the answer isn't whole. `isRefused` means that asking again is no use. */
  onError(failure: { isRefused: boolean }): void
  /** The answer is whole. */
  onEnd(): void
}

/** In milliseconds: until the answer begins, and between two pieces of it. */
const streamTimeouts = { response: 160_000, idle: 600_000 }
/** Words may come faster than a slow phone can draw them. */
const batchDelay = 40

/** Whether the back end itself has said no; not so when it is only out of reach behind its gateway. */
export const isRejectedByBackend = (status: number | undefined): boolean =>
  status !== undefined && status !== 200 && ![502, 503, 504].includes(status)

/** One question whose answer comes bit by bit. Exactly one of `onBroken` and `onEnded` is called, unless it is cancelled. */
export class StreamRequest {
  private readonly abortController = new AbortController()

  cancel(): void {
    this.abortController.abort('cancelled')
  }

  async sendRequest<Asked extends Shape>(
    call: Endpoint<Asked>,
    question: EndpointRequest<Asked>,
    listener: StreamListener,
  ): Promise<void> {
    const { signal } = this.abortController
    let status: number | undefined
    try {
      const response = await this.withTimeout(streamTimeouts.response, this.fetchStream(call, question))
      status = response.status
      const isPage = await this.withTimeout(streamTimeouts.idle, isCaptivePortalPage(response))
      if (status !== 200 || !response.body || isPage) {
        throw new Error(`badResponse: ${status}`)
      }
      signal.throwIfAborted()
      listener.onOpen()
      await this.readEvents(response.body, (events) => listener.onEvents(events))
    } catch (error) {
      if (signal.reason === 'cancelled') return
      inAppLogUtil.logError(`${call.path}: ${error}`)
      listener.onError({ isRefused: isRejectedByBackend(status) })
      return
    }
    if (!signal.aborted) listener.onEnd()
  }

  private fetchStream<Asked extends Shape>(
    call: Endpoint<Asked>,
    question: EndpointRequest<Asked>,
  ): Promise<Response> {
    const place = buildRequestPath(call, question)
    if (!place) return Promise.resolve(new Response(undefined, { status: 404 }))
    const headers = new Headers(locator.find(ApiProvider).requestHeaders())
    if (!headers.get('Authorization')) headers.delete('Authorization')
    const hasBody = Object.keys(place.rest).length > 0
    if (hasBody) headers.set('Content-Type', 'application/json; charset=utf-8')
    return fetch(Global.globalBaseUrl + place.address, {
      method: call.method,
      headers,
      body: hasBody ? JSON.stringify(place.rest) : null,
      signal: this.abortController.signal,
    })
  }

  private async readEvents(
    body: ReadableStream<Uint8Array>,
    onEvents: (events: SseEvent[]) => void,
  ): Promise<void> {
    const reader = body.getReader()
    const transformer = new SseTransformer()
    let arrived: SseEvent[] = []
    let timer: ReturnType<typeof setTimeout> | undefined
    const handOver = () => {
      clearTimeout(timer)
      timer = undefined
      if (arrived.length > 0 && !this.abortController.signal.aborted) onEvents(arrived)
      arrived = []
    }
    try {
      for (;;) {
        const { done, value } = await this.withTimeout(streamTimeouts.idle, reader.read())
        this.abortController.signal.throwIfAborted()
        arrived.push(...(done ? transformer.flush() : transformer.decode(value)))
        if (done) return
        timer ??= setTimeout(handOver, batchDelay)
      }
    } finally {
      handOver()
    }
  }

  private async withTimeout<T>(time: number, step: Promise<T>): Promise<T> {
    const timer = setTimeout(() => this.abortController.abort('too slow'), time)
    try {
      return await step
    } finally {
      clearTimeout(timer)
    }
  }
}
