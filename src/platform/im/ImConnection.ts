import { ImError } from './ImClient'
import { createImError, type FromService, type Question, type Questions } from './protocol'
import { withoutMalformed } from './withoutMalformed'

type ServiceEvent = Extract<FromService, { tell: string }>

/** In milliseconds: what was too little for one connection is more for the next. */
export interface ConnectionTimeouts {
  /** Over https, a connection takes three answers to open. */
  opening: number
  /** For a long question and its answer. */
  answers: number
}

/** How long a sign of life may take on a quick line, in milliseconds, and anything else that is short. */
const shortTimeouts = { ping: 4_000, others: 10_000 }
/** All that can be longer than what a slow line brings in that time. */
const slowRequests: Question[] = ['login', 'changes', 'conversations', 'history']
/** In bytes of its JSON text: in many scripts a letter takes three. */
const longRequestBytes = 10_000
/** A phone's network goes without a word: the connection asks for a sign of life this often. */
const pingInterval = 25_000

interface PendingRequest {
  question: Question
  isLong: boolean
  resolve(answer: never): void
  reject(error: ImError): void
}

/**
 * One connection to the messaging service, from its opening to its end; a lost one is replaced, not mended. It counts
 * as lost when nothing is heard while an answer is due. Answers come in the order of the questions, so it is the oldest
 * that says how long that may be: on a slow line, what is long keeps all others waiting.
 */
export class ImConnection {
  private readonly pendingRequests = new Map<number, PendingRequest>()
  private responseTimer: ReturnType<typeof setTimeout> | undefined
  private isOpen = false
  private isFastLine = false
  private readonly opened: Promise<void>
  private readonly pingTimer = setInterval(() => this.ping(), pingInterval)
  private requestCount = 0
  private isClosed = false

  constructor(
    private readonly socket: WebSocket,
    private readonly timeouts: ConnectionTimeouts,
    private readonly onServiceEvent: (told: ServiceEvent) => void,
    /** `late` is what took longer than it may. */
    private readonly onClose: (late?: keyof ConnectionTimeouts) => void,
    /** What the service's clock shows, again and again: somebody may set the phone's meanwhile. */
    private readonly onServerTime: (time: number) => void,
  ) {
    const begin = performance.now()
    this.opened = new Promise((resolve) => {
      socket.onopen = () => {
        this.isOpen = true
        this.isFastLine = performance.now() - begin < shortTimeouts.ping
        this.restartResponseTimer()
        resolve()
      }
    })
    socket.onmessage = ({ data }) => this.handleMessage(JSON.parse(String(data)))
    socket.onclose = () => this.close()
    socket.onerror = () => this.close()
  }

  /** Rejects with an `ImError`: what the service refused, or that it is out of reach. */
  ask<Q extends Question>(question: Q, ask: Questions[Q]['ask']): Promise<Questions[Q]['answer']> {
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

  /** Finds out soon whether the connection still stands, after the phone has slept. */
  ping(): void {
    this.ask('ping', {}).then(
      ({ time }) => this.onServerTime(time),
      () => {},
    )
  }

  close(late?: keyof ConnectionTimeouts): void {
    if (this.isClosed) return
    this.isClosed = true
    clearInterval(this.pingTimer)
    clearTimeout(this.responseTimer)
    this.socket.close()
    for (const { reject } of this.pendingRequests.values()) reject(createImError('unreachable'))
    this.pendingRequests.clear()
    this.onClose(late)
  }

  private restartResponseTimer(): void {
    clearTimeout(this.responseTimer)
    const [oldest] = this.pendingRequests.values()
    if (!oldest) return
    const late = !this.isOpen ? 'opening' : oldest.isLong ? 'answers' : undefined
    const usual = shortTimeouts[oldest.question === 'ping' && this.isFastLine ? 'ping' : 'others']
    this.responseTimer = setTimeout(() => this.close(late), late ? this.timeouts[late] : usual)
  }

  private handleMessage(said: FromService): void {
    if (this.isClosed) return
    const waiting = 'answerTo' in said ? this.pendingRequests.get(said.answerTo) : undefined
    if ('answerTo' in said) this.pendingRequests.delete(said.answerTo)
    this.restartResponseTimer()
    const message = withoutMalformed(said)
    if (!message) return
    if ('tell' in message) {
      this.onServiceEvent(message)
      return
    }
    if (!waiting) return
    if ('error' in message) waiting.reject(new ImError(message.error.code, message.error.description))
    else waiting.resolve(message.answer as never)
  }
}
