import { makeAutoObservable, observableRef } from 'mobx'
import { navigator, type RouteEntry } from '../navigator/Navigator'

/** The overlay that blocks the screen during a wait. There is one: showing it twice still takes one `dismiss`. */
class LoadingOverlay {
  /** Which indicator turns: 1 the page's, 2 the app's ring, 3 a small spinner, 4 a game being made. */
  loadStayType: number | undefined
  /** Where the wait began. */
  private page: RouteEntry | undefined

  constructor() {
    makeAutoObservable<this, 'page'>(this, { page: observableRef })
    // Nobody waits any more. Pages that the app itself closes are part of what it shows.
    navigator.observe({ didGoBack: () => this.dismiss() })
  }

  /** False while the user is in a call that has come meanwhile, for they couldn't hang up. What they wait for goes on. */
  get isInSight(): boolean {
    const { page } = navigator
    return this.loadStayType !== undefined && (page === this.page || page?.isDismissible !== false)
  }

  show(loadStayType = 2): void {
    if (!navigator.top || this.loadStayType !== undefined) return
    this.loadStayType = loadStayType
    this.page = navigator.page
  }

  dismiss(): void {
    this.loadStayType = undefined
    this.page = undefined
  }
}

export const LoadingUtil = new LoadingOverlay()
