import { makeAutoObservable } from 'mobx'
import { S } from '../../l10n/S'

const resendDelaySeconds = 60

/** After a code was sent, the next one has to wait. */
export class ResendCountdown {
  private secondsLeft = 0
  private timer?: ReturnType<typeof setInterval>

  constructor() {
    makeAutoObservable<this, 'timer'>(this, { timer: false })
  }

  get isRunning(): boolean {
    return this.secondsLeft > 0
  }

  /** What the button that sends a code says. */
  get buttonLabel(): string {
    return this.isRunning ? `${this.secondsLeft} s` : S.current.send
  }

  start(): void {
    if (this.isRunning) return
    // The timer of a page out of sight may stand still, and the phone's clock may be set back.
    const endsAt = performance.now() + resendDelaySeconds * 1000
    this.secondsLeft = resendDelaySeconds
    this.timer = setInterval(() => this.setSecondsLeft(Math.ceil((endsAt - performance.now()) / 1000)), 1000)
  }

  stop(): void {
    this.setSecondsLeft(0)
  }

  private setSecondsLeft(secondsLeft: number): void {
    this.secondsLeft = Math.max(0, secondsLeft)
    if (!this.isRunning) clearInterval(this.timer)
  }
}
