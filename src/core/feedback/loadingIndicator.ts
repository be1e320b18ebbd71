import { makeAutoObservable, observableRef } from 'mobx'
import { navigator, type RouteEntry } from '../navigator/Navigator'

/** A small dark box over the page that says what is under way, and that it is done; distinct from LoadingUtil. */
class LoadingIndicator {
  text: string | undefined
  isSuccess = false
  /** Where the wait can be cancelled; others lie over all pages but calls. */
  private place: RouteEntry | undefined
  private timer?: ReturnType<typeof setTimeout>
  private leaveBack: (() => void) | undefined

  constructor() {
    makeAutoObservable<this, 'place' | 'timer' | 'leaveBack'>(this, {
      place: observableRef,
      timer: false,
      leaveBack: false,
    })
  }

  /** False while a call or another page lies over the one that waits. */
  get isVisible(): boolean {
    if (this.text === undefined) return false
    return this.place ? this.place === navigator.top : this.isSuccess || !navigator.isBackBlocked
  }

  /** Covers the page until it is dismissed; back does that too when the wait can be cancelled. */
  show(text = '', cancel?: () => void): void {
    this.dismiss()
    this.text = text
    this.isSuccess = false
    if (!cancel) return
    this.place = navigator.top
    this.leaveBack = navigator.pushBackHandler(() => {
      this.dismiss()
      cancel()
    })
  }

  /** Goes by itself, and lets fingers through. */
  showSuccess(text: string): void {
    this.show(text)
    this.isSuccess = true
    this.timer = setTimeout(() => this.dismiss(), 2000)
  }

  dismiss(): void {
    clearTimeout(this.timer)
    this.leaveBack?.()
    this.leaveBack = undefined
    this.text = undefined
    this.place = undefined
  }
}

export const loadingIndicator = new LoadingIndicator()
