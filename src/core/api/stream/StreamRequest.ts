import { isPageInstead } from '../../../platform/isPageInstead'
import { ApiProvider } from '../../ApiProvider'
import { Global } from '../../environment/Global'
import { inAppLogUtil } from '../../inAppLogUtil'
import type { Shape } from '../../json/Codec'
import { locator } from '../../ServiceLocator'
import { addressFor } from '../addressFor'
import type { Call, Question } from '../call'
import { type SseEvent, SseTransformer } from './SseTransformer'

export interface StreamListener {
  /** The back end answers; the first words may take a while. */
  onOpened(): void
  /** In the order in which they were sent; those that arrive nearly together come together. */
  onEvents(events: SseEvent[]): void
  /** It could not be had, or it broke off: the answer isn't whole. `isRefused` means that asking again is no use. */
  onBroken(failure: { isRefused: boolean }): void
  /** The answer is whole. */
  onEnded(): void
}

/** In milliseconds: until the answer begins, and between two pieces of it. */
const patience = { beginning: 160_000, silence: 600_000 }
/** Words may come faster than a slow phone can draw them. */
const gathering = 40

/** Whether the back end itself has said no; not so when it is only out of reach behind its gateway. */
export const isRefusal = (status: number | undefined): boolean =>
  status !== undefined && status !== 200 && ![502, 503, 504].includes(status)

/** One question whose answer comes bit by bit. Exactly one of `onBroken` and `onEnded` is called, unless it is cancelled. */
export class StreamRequest {
  private readonly stopping = new AbortController()

  cancel(): void {
    this.stopping.abort('cancelled')
  }

  async sendRequest<Asked extends Shape>(
    call: Call<Asked>,
    question: Question<Asked>,
    listener: StreamListener,
  ): Promise<void> {
    const { signal } = this.stopping
    let status: number | undefined
    try {
      const response = await this.within(patience.beginning, this.open(call, question))
      status = response.status
      const isPage = await this.within(patience.silence, isPageInstead(response))
      if (status !== 200 || !response.body || isPage) {
        throw new Error(`badResponse: ${status}`)
      }
      signal.throwIfAborted()
      listener.onOpened()
      await this.read(response.body, (events) => listener.onEvents(events))
    } catch (error) {
      if (signal.reason === 'cancelled') return
      inAppLogUtil.logError(`${call.path}: ${error}`)
      listener.onBroken({ isRefused: isRefusal(status) })
      return
    }
    if (!signal.aborted) listener.onEnded()
  }

  private open<Asked extends Shape>(call: Call<Asked>, question: Question<Asked>): Promise<Response> {
    const place = addressFor(call, question)
    if (!place) return Promise.resolve(new Response(undefined, { status: 404 }))
    const headers = new Headers(locator.find(ApiProvider).headers())
    if (!headers.get('Authorization')) headers.delete('Authorization')
    const hasBody = Object.keys(place.rest).length > 0
    if (hasBody) headers.set('Content-Type', 'application/json; charset=utf-8')
    return fetch(Global.globalBaseUrl + place.address, {
      method: call.method,
      headers,
      body: hasBody ? JSON.stringify(place.rest) : null,
      signal: this.stopping.signal,
    })
  }

  private async read(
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
      if (arrived.length > 0 && !this.stopping.signal.aborted) onEvents(arrived)
      arrived = []
    }
    try {
      for (;;) {
        const { done, value } = await this.within(patience.silence, reader.read())
        this.stopping.signal.throwIfAborted()
        arrived.push(...(done ? transformer.end() : transformer.read(value)))
        if (done) return
        timer ??= setTimeout(handOver, gathering)
      }
    } finally {
      handOver()
    }
  }

  private async within<T>(time: number, step: Promise<T>): Promise<T> {
    const timer = setTimeout(() => this.stopping.abort('too slow'), time)
    try {
      return await step
    } finally {
      clearTimeout(timer)
    }
  }
}
