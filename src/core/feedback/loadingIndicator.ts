import { makeAutoObservable } from 'mobx'

/** A small dark box over the page that says what is under way, and that it is done; distinct from LoadingUtil. */
class LoadingIndicator {
  text: string | undefined
  isSuccess = false
  private timer?: ReturnType<typeof setTimeout>

  constructor() {
    makeAutoObservable<this, 'timer'>(this, { timer: false })
  }

  /** Stays until it is dismissed. */
  show(text = ''): void {
    clearTimeout(this.timer)
    this.text = text
    this.isSuccess = false
  }

  /** Goes by itself. */
  showSuccess(text: string): void {
    this.show(text)
    this.isSuccess = true
    this.timer = setTimeout(() => this.dismiss(), 2000)
  }

  dismiss(): void {
    clearTimeout(this.timer)
    this.text = undefined
  }
}

export const loadingIndicator = new LoadingIndicator()
