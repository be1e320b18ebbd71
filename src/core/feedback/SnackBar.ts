import { makeAutoObservable, observableShallow } from 'mobx'

export type SnackPosition = 'top' | 'bottom'

export interface SnackMessage {
  readonly text: string
  readonly kind: 'fail' | 'info' | 'success' | 'copied'
  /** In ms. Starts again if the same text is shown again. */
  readonly duration: number
  readonly position: SnackPosition
  readonly backgroundColor?: string
  readonly textColor?: string
}

const exitAnimationMs = 1000

/** Queue of short notices that disappear by themselves, shown one at a time. */
export class SnackBar {
  isDismissing = false
  /** Tells cards with the same text apart, as a React key. */
  currentKey = 0
  private readonly queue: SnackMessage[] = []
  private timer?: ReturnType<typeof setTimeout>

  constructor() {
    makeAutoObservable<this, 'queue' | 'timer'>(this, { queue: observableShallow, timer: false })
  }

  get current(): SnackMessage | undefined {
    return this.queue[0]
  }

  /** Queues a card. If one with the same text is already queued, only restarts its timer, in case it's on screen. */
  show(card: SnackMessage): void {
    if (!this.queue.some(({ text }) => text === card.text)) this.queue.push(card)
    // The queue was empty.
    if (this.current === card) this.showFirst()
    else if (this.current?.text === card.text) this.restartTimer()
  }

  /** Runs when the time is up or the user taps the card. */
  dismiss(): void {
    if (!this.current || this.isDismissing) return
    clearTimeout(this.timer)
    this.isDismissing = true
    this.timer = setTimeout(() => this.removeCurrent(), exitAnimationMs)
  }

  private removeCurrent(): void {
    this.isDismissing = false
    this.queue.shift()
    if (this.current) this.showFirst()
  }

  private showFirst(): void {
    this.currentKey++
    this.restartTimer()
  }

  /** Shows the current card for its full duration, even if it's already sliding out. */
  private restartTimer(): void {
    clearTimeout(this.timer)
    this.isDismissing = false
    this.timer = setTimeout(() => this.dismiss(), this.current!.duration)
  }
}

export const snackBar = new SnackBar()
