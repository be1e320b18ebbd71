import { ImError } from './ImClient'
import { type FromService, type Question, type Questions, refusal } from './protocol'
import { withoutDamaged } from './withoutDamaged'

type Told = Extract<FromService, { tell: string }>

/** How long the service may take to answer before the way to it counts as lost. */
const patience = 10_000
const shortPatience = 4_000
/** A phone's network goes without a word: the connection asks for a sign of life this often. */
const pulse = 25_000

interface Waiting {
  resolve(answer: never): void
  reject(error: ImError): void
  timer: ReturnType<typeof setTimeout>
}

/** One connection to the messaging service, from its opening to its end; a lost one is replaced, not mended. */
export class ImConnection {
  private readonly waiting = new Map<number, Waiting>()
  private readonly opened: Promise<void>
  private readonly pulse = setInterval(() => this.check(), pulse)
  private count = 0
  private isOver = false

  constructor(
    private readonly socket: WebSocket,
    private readonly onTold: (told: Told) => void,
    private readonly onClose: () => void,
  ) {
    this.opened = new Promise((resolve) => {
      socket.onopen = () => resolve()
    })
    socket.onmessage = ({ data }) => this.receive(JSON.parse(String(data)))
    socket.onclose = () => this.close()
    socket.onerror = () => this.close()
  }

  /** Rejects with an `ImError`: what the service refused, or that it is out of reach. */
  ask<Q extends Question>(
    question: Q,
    ask: Questions[Q]['ask'],
    time = patience,
  ): Promise<Questions[Q]['answer']> {
    return new Promise((resolve, reject) => {
      if (this.isOver) return reject(refusal('unreachable'))
      const number = ++this.count
      const timer = setTimeout(() => this.close(), time)
      this.waiting.set(number, { resolve, reject, timer })
      void this.opened.then(() => {
        if (!this.isOver) this.socket.send(JSON.stringify({ number, question, ask }))
      })
    })
  }

  /** Finds out soon whether the connection still stands, after the phone has slept. */
  check(): void {
    this.ask('ping', {}, shortPatience).catch(() => {})
  }

  close(): void {
    if (this.isOver) return
    this.isOver = true
    clearInterval(this.pulse)
    this.socket.close()
    for (const { reject, timer } of this.waiting.values()) {
      clearTimeout(timer)
      reject(refusal('unreachable'))
    }
    this.waiting.clear()
    this.onClose()
  }

  private receive(said: FromService): void {
    const message = withoutDamaged(said)
    if (this.isOver || !message) return
    if ('tell' in message) {
      this.onTold(message)
      return
    }
    const waiting = this.waiting.get(message.answerTo)
    if (!waiting) return
    this.waiting.delete(message.answerTo)
    clearTimeout(waiting.timer)
    if ('error' in message) waiting.reject(new ImError(message.error.code, message.error.description))
    else waiting.resolve(message.answer as never)
  }
}
