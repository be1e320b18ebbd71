import { makeAutoObservable } from 'mobx'
import { S } from '../../l10n/S'

const pause = 60

/** After a code was sent, the next one has to wait. */
export class ResendCountdown {
  private secondsLeft = 0
  private timer?: ReturnType<typeof setInterval>

  constructor() {
    makeAutoObservable<this, 'timer'>(this, { timer: false })
  }

  get isCounting(): boolean {
    return this.secondsLeft > 0
  }

  /** What the button that sends a code says. */
  get label(): string {
    return this.isCounting ? `${this.secondsLeft} s` : S.current.send
  }

  start(): void {
    if (this.isCounting) return
    // The timer of a page out of sight may stand still, and the phone's clock may be set back.
    const endsAt = performance.now() + pause * 1000
    this.secondsLeft = pause
    this.timer = setInterval(() => this.show(Math.ceil((endsAt - performance.now()) / 1000)), 1000)
  }

  stop(): void {
    this.show(0)
  }

  private show(secondsLeft: number): void {
    this.secondsLeft = Math.max(0, secondsLeft)
    if (!this.isCounting) clearInterval(this.timer)
  }
}
