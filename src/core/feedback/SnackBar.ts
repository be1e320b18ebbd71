import { makeAutoObservable, observableShallow } from 'mobx'

export type SnackPosition = 'top' | 'bottom'

export interface SnackCard {
  readonly text: string
  readonly kind: 'fail' | 'info' | 'success' | 'copied'
  /** In milliseconds, from its appearance, or the last time that it was asked for, until it leaves. */
  readonly duration: number
  readonly position: SnackPosition
  readonly backgroundColor?: string
  readonly textColor?: string
}

/** How long a card takes to slide away. */
const leavingTime = 1000

/** The notices that go away by themselves: one at a time, in the order in which they were asked for. */
export class SnackBar {
  isLeaving = false
  /** Which card since the start this is; two with the same text are still two. */
  serial = 0
  private readonly queue: SnackCard[] = []
  private timer?: ReturnType<typeof setTimeout>

  constructor() {
    makeAutoObservable<this, 'queue' | 'timer'>(this, { queue: observableShallow, timer: false })
  }

  get current(): SnackCard | undefined {
    return this.queue[0]
  }

  /** One that says the same is enough, but it begins anew. */
  show(card: SnackCard): void {
    if (!this.queue.some(({ text }) => text === card.text)) this.queue.push(card)
    if (this.current === card) this.showFirst()
    else if (this.current?.text === card.text) this.stay()
  }

  /** The card has had its time, or was tapped away. */
  leave(): void {
    if (!this.current || this.isLeaving) return
    clearTimeout(this.timer)
    this.isLeaving = true
    this.timer = setTimeout(() => this.close(), leavingTime)
  }

  private close(): void {
    this.isLeaving = false
    this.queue.shift()
    if (this.current) this.showFirst()
  }

  private showFirst(): void {
    this.serial++
    this.stay()
  }

  /** Also if it was on its way out. */
  private stay(): void {
    clearTimeout(this.timer)
    this.isLeaving = false
    this.timer = setTimeout(() => this.leave(), this.current!.duration)
  }
}

export const snackBar = new SnackBar()
