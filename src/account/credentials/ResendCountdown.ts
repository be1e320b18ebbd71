import { makeAutoObservable } from 'mobx'
import { S } from '../../l10n/S'

const resendDelaySeconds = 60

/** Blocks the button for another verification code for 60 seconds. */
export class ResendCountdown {
  private secondsLeft = 0
  private timer?: ReturnType<typeof setInterval>

  constructor() {
    makeAutoObservable<this, 'timer'>(this, { timer: false })
  }

  get isRunning(): boolean {
    return this.secondsLeft > 0
  }

  /** Label of the button that sends a code. */
  get buttonLabel(): string {
    return this.isRunning ? `${this.secondsLeft} s` : S.current.send
  }

  start(): void {
    if (this.isRunning) return
    // Don't count ticks or use the system clock: timers of hidden pages can pause, and the clock can be changed.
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
