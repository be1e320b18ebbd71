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
  /** True when a toast appears, false when it is taken off. */
  floatIsShowingCallBack?: (isShowing: boolean) => void
  /** Each second, with the seconds left. */
  timerCallback?: (secondsLeft: number) => void
  /** A toast went because its time ran out. */
  autoDismissCallback?: () => void
}

/** Whole views that float above everything, one at a time, for some seconds each. */
export class LomuFloatToast {
  current: FloatToast | undefined
  /** Which toast since the start this is. */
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

  /** The callbacks speak for all toasts: they replace those of the call before. */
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
    // By the clock: the browser lets a page out of sight count more slowly.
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
