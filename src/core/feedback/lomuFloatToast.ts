import { makeAutoObservable, observableRef, observableShallow } from 'mobx'
import type { ReactNode } from 'react'

export type ToastGravity =
  | 'TOP'
  | 'TOP_LEFT'
  | 'TOP_RIGHT'
  | 'CENTER'
  | 'CENTER_LEFT'
  | 'CENTER_RIGHT'
  | 'BOTTOM'
  | 'BOTTOM_LEFT'
  | 'BOTTOM_RIGHT'
  | 'SNACKBAR'
  | 'NONE'

export interface FloatToast {
  readonly content: ReactNode
  readonly gravity: ToastGravity
  /** In milliseconds. */
  readonly duration: number
}

export interface FloatToastCallbacks {
  /** True when a toast appears, false when it's removed. */
  floatIsShowingCallBack?: (isShowing: boolean) => void
  /** Every second, with the seconds left. */
  timerCallback?: (secondsLeft: number) => void
  /** A toast was removed because its time was up. */
  autoDismissCallback?: () => void
}

/** Custom views that float above all pages for some seconds, one at a time. */
export class LomuFloatToast {
  current: FloatToast | undefined
  /** React key of the current toast. */
  currentKey = 0
  private queue: FloatToast[] = []
  private callbacks: FloatToastCallbacks = {}
  private countdown?: ReturnType<typeof setInterval>

  constructor() {
    makeAutoObservable<this, 'queue' | 'callbacks' | 'countdown'>(this, {
      current: observableRef,
      queue: observableShallow,
      callbacks: false,
      countdown: false,
    })
  }

  /** The callbacks are used for all toasts in the queue and replace those of the previous call. */
  showToast(
    content: ReactNode,
    gravity: ToastGravity,
    duration: number,
    callbacks: FloatToastCallbacks = {},
  ): void {
    this.callbacks = callbacks
    this.queue.push({ content, gravity, duration })
    if (!this.current) this.showNext()
  }

  removeCustomToast(): void {
    this.hideCurrent()
    this.showNext()
  }

  removeQueuedCustomToasts(): void {
    this.queue = []
    this.hideCurrent()
  }

  private hideCurrent(): void {
    clearInterval(this.countdown)
    this.current = undefined
    this.callbacks.floatIsShowingCallBack?.(false)
  }

  private showNext(): void {
    this.current = this.queue.shift()
    if (!this.current) return
    this.currentKey++
    this.callbacks.floatIsShowingCallBack?.(true)
    // Uses the clock, because browsers throttle timers in hidden pages.
    const end = Date.now() + Math.trunc(this.current.duration / 1000) * 1000
    this.countdown = setInterval(() => {
      const secondsLeft = Math.round((end - Date.now()) / 1000)
      if (secondsLeft > 0) return this.callbacks.timerCallback?.(secondsLeft)
      this.removeCustomToast()
      this.callbacks.autoDismissCallback?.()
    }, 1000)
  }
}

export const lomuFloatToast = new LomuFloatToast()
