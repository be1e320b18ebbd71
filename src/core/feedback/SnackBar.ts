import { makeAutoObservable, observableShallow } from 'mobx'

export type SnackPosition = 'top' | 'bottom'

export interface SnackMessage {
  readonly text: string
  readonly kind: 'fail' | 'info' | 'success' | 'copied'
  /** In milliseconds, from its appearance, or the last time that it was asked for, until it leaves. */
  readonly duration: number
  readonly position: SnackPosition
  readonly backgroundColor?: string
  readonly textColor?: string
}

/** How long a card takes to slide away. */
const exitAnimationMs = 1000

/** The notices that go away by themselves: one at a time, in the order in which they were asked for. */
export class SnackBar {
  isDismissing = false
  /** Which card since the start this is; two with the same text are still two. */
  currentKey = 0
  private readonly queue: SnackMessage[] = []
  private timer?: ReturnType<typeof setTimeout>

  constructor() {
    makeAutoObservable<this, 'queue' | 'timer'>(this, { queue: observableShallow, timer: false })
  }

  get current(): SnackMessage | undefined {
    return this.queue[0]
  }

  /** One that says the same is enough, but it begins anew. */
  show(card: SnackMessage): void {
    if (!this.queue.some(({ text }) => text === card.text)) this.queue.push(card)
    if (this.current === card) this.showFirst()
    else if (this.current?.text === card.text) this.restartTimer()
  }

  /** The card has had its time, or was tapped away. */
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

  /** Also if it was on its way out. */
  private restartTimer(): void {
    clearTimeout(this.timer)
    this.isDismissing = false
    this.timer = setTimeout(() => this.dismiss(), this.current!.duration)
  }
}

export const snackBar = new SnackBar()
