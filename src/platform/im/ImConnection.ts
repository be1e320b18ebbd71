import { ImError } from './ImClient'
import { type FromService, type Question, type Questions, refusal } from './protocol'
import { withoutDamaged } from './withoutDamaged'

type Told = Extract<FromService, { tell: string }>

/** In milliseconds: what was too little for one connection is more for the next. */
export interface Patience {
  /** Over https, a connection takes three answers to open. */
  opening: number
  /** For a long question and its answer. */
  answers: number
}

/** How long a sign of life may take on a quick line, in milliseconds, and anything else that is short. */
const shortPatience = { ping: 4_000, others: 10_000 }
/** All that can be longer than what a slow line brings in that time. */
const longAnswers: Question[] = ['login', 'changes', 'conversations', 'history']
/** In bytes of its JSON text: in many scripts a letter takes three. */
const longQuestion = 10_000
/** A phone's network goes without a word: the connection asks for a sign of life this often. */
const pulse = 25_000

interface Waiting {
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
  private readonly waiting = new Map<number, Waiting>()
  private silence: ReturnType<typeof setTimeout> | undefined
  private isOpen = false
  private isQuick = false
  private readonly opened: Promise<void>
  private readonly pulse = setInterval(() => this.check(), pulse)
  private count = 0
  private isOver = false

  constructor(
    private readonly socket: WebSocket,
    private readonly patience: Patience,
    private readonly onTold: (told: Told) => void,
    /** `late` is what took longer than it may. */
    private readonly onClose: (late?: keyof Patience) => void,
    /** What the service's clock shows, again and again: somebody may set the phone's meanwhile. */
    private readonly onTime: (time: number) => void,
  ) {
    const begin = performance.now()
    this.opened = new Promise((resolve) => {
      socket.onopen = () => {
        this.isOpen = true
        this.isQuick = performance.now() - begin < shortPatience.ping
        this.listen()
        resolve()
      }
    })
    socket.onmessage = ({ data }) => this.receive(JSON.parse(String(data)))
    socket.onclose = () => this.close()
    socket.onerror = () => this.close()
  }

  /** Rejects with an `ImError`: what the service refused, or that it is out of reach. */
  ask<Q extends Question>(question: Q, ask: Questions[Q]['ask']): Promise<Questions[Q]['answer']> {
    return new Promise((resolve, reject) => {
      if (this.isOver) return reject(refusal('unreachable'))
      const number = ++this.count
      const text = JSON.stringify({ number, question, ask })
      const isLong = longAnswers.includes(question) || new TextEncoder().encode(text).length > longQuestion
      this.waiting.set(number, { question, isLong, resolve, reject })
      if (this.waiting.size === 1) this.listen()
      void this.opened.then(() => {
        if (!this.isOver) this.socket.send(text)
      })
    })
  }

  /** Finds out soon whether the connection still stands, after the phone has slept. */
  check(): void {
    this.ask('ping', {}).then(
      ({ time }) => this.onTime(time),
      () => {},
    )
  }

  close(late?: keyof Patience): void {
    if (this.isOver) return
    this.isOver = true
    clearInterval(this.pulse)
    clearTimeout(this.silence)
    this.socket.close()
    for (const { reject } of this.waiting.values()) reject(refusal('unreachable'))
    this.waiting.clear()
    this.onClose(late)
  }

  private listen(): void {
    clearTimeout(this.silence)
    const [oldest] = this.waiting.values()
    if (!oldest) return
    const late = !this.isOpen ? 'opening' : oldest.isLong ? 'answers' : undefined
    const usual = shortPatience[oldest.question === 'ping' && this.isQuick ? 'ping' : 'others']
    this.silence = setTimeout(() => this.close(late), late ? this.patience[late] : usual)
  }

  private receive(said: FromService): void {
    if (this.isOver) return
    const waiting = 'answerTo' in said ? this.waiting.get(said.answerTo) : undefined
    if ('answerTo' in said) this.waiting.delete(said.answerTo)
    this.listen()
    const message = withoutDamaged(said)
    if (!message) return
    if ('tell' in message) {
      this.onTold(message)
      return
    }
    if (!waiting) return
    if ('error' in message) waiting.reject(new ImError(message.error.code, message.error.description))
    else waiting.resolve(message.answer as never)
  }
}
