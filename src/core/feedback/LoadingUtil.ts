import { makeAutoObservable } from 'mobx'
import { navigator } from '../navigator/Navigator'

/** The overlay that blocks the screen during a wait. There is one: showing it twice still takes one `dismiss`. */
class LoadingOverlay {
  /** Which indicator turns: 1 the page's, 2 the app's ring, 3 a small spinner, 4 a game being made. */
  loadStayType: number | undefined

  constructor() {
    makeAutoObservable(this)
    // Nobody waits any more. Pages that the app itself closes are part of what it shows.
    navigator.observe({ didGoBack: () => this.dismiss() })
  }

  /** False while a call lies over what the user waits for, which goes on. */
  get isInSight(): boolean {
    return this.loadStayType !== undefined && !navigator.isPageHeld
  }

  show(loadStayType = 2): void {
    if (navigator.top) this.loadStayType ??= loadStayType
  }

  dismiss(): void {
    this.loadStayType = undefined
  }
}

export const LoadingUtil = new LoadingOverlay()
