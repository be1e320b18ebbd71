import { dropMalformedEntries } from './dropMalformedEntries'
import { ImError } from './ImClient'
import { createImError, type FromService, type ServiceRequestName, type ServiceRequests } from './protocol'

type ServiceEvent = Extract<FromService, { tell: string }>

/** In ms. If one of them is exceeded, the next connection gets more time. */
export interface ConnectionTimeouts {
  /** For opening the connection, which takes three round trips over HTTPS. */
  opening: number
  /** For requests with a long body or response. */
  answers: number
}

/** Timeouts for a ping on a fast connection, and for other short requests, in ms. */
const shortTimeouts = { ping: 4_000, others: 10_000 }
/** Requests whose response may be too long for these timeouts on a slow connection. */
const slowRequests: ServiceRequestName[] = ['login', 'changes', 'conversations', 'history']
/** Measured in bytes of JSON, because characters of many scripts take three. */
const longRequestBytes = 10_000
/** Heartbeat interval. Phones lose their network without closing the WebSocket. */
const pingInterval = 25_000

interface PendingRequest {
  question: ServiceRequestName
  isLong: boolean
  resolve(answer: never): void
  reject(error: ImError): void
}

/**
 * A single connection to the messaging service, which is replaced when it is lost. That is the case when nothing
 * arrives for too long while a response is pending. Responses arrive in the order of the requests, so the oldest
 * pending request determines the timeout: on a slow connection, a long response delays all others.
 */
export class ImConnection {
  private readonly pendingRequests = new Map<number, PendingRequest>()
  private responseTimer: ReturnType<typeof setTimeout> | undefined
  private isOpen = false
  private isFastConnection = false
  private readonly opened: Promise<void>
  private readonly pingTimer = setInterval(() => this.ping(), pingInterval)
  private requestCount = 0
  private isClosed = false

  constructor(
    private readonly socket: WebSocket,
    private readonly timeouts: ConnectionTimeouts,
    private readonly onServiceEvent: (event: ServiceEvent) => void,
    /** Gets the name of the exceeded timeout, if it should be longer for the next connection. */
    private readonly onClose: (exceededTimeout?: keyof ConnectionTimeouts) => void,
    /** Called with the service's time after each ping, because the phone's clock may be changed at any time. */
    private readonly onServerTime: (time: number) => void,
  ) {
    const startedAt = performance.now()
    this.opened = new Promise((resolve) => {
      socket.onopen = () => {
        this.isOpen = true
        this.isFastConnection = performance.now() - startedAt < shortTimeouts.ping
        this.restartResponseTimer()
        resolve()
      }
    })
    socket.onmessage = ({ data }) => this.handleMessage(JSON.parse(String(data)))
    socket.onclose = () => this.close()
    socket.onerror = () => this.close()
  }

  /** Rejects with an `ImError` if the service refuses the request or is unreachable. */
  ask<Q extends ServiceRequestName>(
    question: Q,
    ask: ServiceRequests[Q]['ask'],
  ): Promise<ServiceRequests[Q]['answer']> {
    return new Promise((resolve, reject) => {
      if (this.isClosed) return reject(createImError('unreachable'))
      const number = ++this.requestCount
      const text = JSON.stringify({ number, question, ask })
      const isLong =
        slowRequests.includes(question) || new TextEncoder().encode(text).length > longRequestBytes
      this.pendingRequests.set(number, { question, isLong, resolve, reject })
      if (this.pendingRequests.size === 1) this.restartResponseTimer()
      void this.opened.then(() => {
        if (!this.isClosed) this.socket.send(text)
      })
    })
  }

  /** Quickly finds out whether the connection still works, for example after the phone has slept. */
  ping(): void {
    this.ask('ping', {}).then(
      ({ time }) => this.onServerTime(time),
      () => {},
    )
  }

  close(exceededTimeout?: keyof ConnectionTimeouts): void {
    if (this.isClosed) return
    this.isClosed = true
    clearInterval(this.pingTimer)
    clearTimeout(this.responseTimer)
    this.socket.close()
    for (const { reject } of this.pendingRequests.values()) reject(createImError('unreachable'))
    this.pendingRequests.clear()
    this.onClose(exceededTimeout)
  }

  /** Closes the connection if nothing arrives in time. The oldest pending request determines the timeout. */
  private restartResponseTimer(): void {
    clearTimeout(this.responseTimer)
    const [oldest] = this.pendingRequests.values()
    if (!oldest) return
    const adjustableTimeout = !this.isOpen ? 'opening' : oldest.isLong ? 'answers' : undefined
    const isFastPing = oldest.question === 'ping' && this.isFastConnection
    const shortTimeout = shortTimeouts[isFastPing ? 'ping' : 'others']
    this.responseTimer = setTimeout(
      () => this.close(adjustableTimeout),
      adjustableTimeout ? this.timeouts[adjustableTimeout] : shortTimeout,
    )
  }

  private handleMessage(data: FromService): void {
    if (this.isClosed) return
    const request = 'answerTo' in data ? this.pendingRequests.get(data.answerTo) : undefined
    if ('answerTo' in data) this.pendingRequests.delete(data.answerTo)
    this.restartResponseTimer()
    const message = dropMalformedEntries(data)
    if (!message) return
    if ('tell' in message) {
      this.onServiceEvent(message)
      return
    }
    if (!request) return
    if ('error' in message) request.reject(new ImError(message.error.code, message.error.description))
    else request.resolve(message.answer as never)
  }
}
