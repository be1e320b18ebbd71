import { makeAutoObservable, observableRef } from 'mobx'
import { navigator, type RouteEntry } from '../navigator/Navigator'

/** A small dark box over the page that shows a running action or its success. Not the overlay of `LoadingUtil`. */
class ProgressPopup {
  text: string | undefined
  isSuccess = false
  /** The page that is waiting, if the user can cancel. Otherwise, the box covers all pages except calls. */
  private page: RouteEntry | undefined
  private timer?: ReturnType<typeof setTimeout>
  private removeBackHandler: (() => void) | undefined

  constructor() {
    makeAutoObservable<this, 'page' | 'timer' | 'removeBackHandler'>(this, {
      page: observableRef,
      timer: false,
      removeBackHandler: false,
    })
  }

  /** False while a call or another page covers the one that is waiting. */
  get isVisible(): boolean {
    if (this.text === undefined) return false
    if (this.page) return this.page === navigator.top
    return this.isSuccess || !navigator.isBackBlocked
  }

  /** Stays until it's dismissed. With `cancel`, back also dismisses it. */
  show(text = '', cancel?: () => void): void {
    this.dismiss()
    this.text = text
    this.isSuccess = false
    if (!cancel) return
    this.page = navigator.top
    this.removeBackHandler = navigator.pushBackHandler(() => {
      this.dismiss()
      cancel()
    })
  }

  /** Disappears by itself and doesn't block taps. */
  showSuccess(text: string): void {
    this.show(text)
    this.isSuccess = true
    this.timer = setTimeout(() => this.dismiss(), 2000)
  }

  dismiss(): void {
    clearTimeout(this.timer)
    this.removeBackHandler?.()
    this.removeBackHandler = undefined
    this.text = undefined
    this.page = undefined
  }
}

export const progressPopup = new ProgressPopup()
