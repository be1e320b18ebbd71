import { makeAutoObservable, observableShallow } from 'mobx'
import { navigator, type RouteEntry } from '../navigator/Navigator'

interface LoadingWait {
  /** Where it began. */
  page: RouteEntry
  loadStayType: number
}

/** The overlay that blocks the screen during a wait. There is one, whatever is waited for at a time. */
class LoadingOverlay {
  private waits: readonly LoadingWait[] = []

  constructor() {
    makeAutoObservable<this, 'waits'>(this, { waits: observableShallow })
    const leave = () => this.keepWaits(({ page }) => navigator.stack.includes(page))
    // Nobody waits any more once a page is closed, be it by the app, as for a notification that was tapped. A dialog that
    // the app closes, and what takes the place of a page, are part of what it shows.
    navigator.observe({ didGoBack: leave, didPop: ({ kind }) => kind === 'page' && leave() })
  }

  /**
   * Which indicator turns: 1 the page's, 2 the app's ring, 3 a small spinner, 4 a game being made. None while something
   * else lies over what the user waits for, as a call or a link that was followed: it goes on beneath.
   */
  get loadStayType(): number | undefined {
    if (navigator.isBackBlocked) return undefined
    const { top, stack } = navigator
    return this.waits.find(({ page }) => page === top || !stack.includes(page))?.loadStayType
  }

  /** Until this work is done, or the user has gone back from the page on which it began. */
  async showWhile<T>(work: Promise<T>, loadStayType?: number): Promise<T> {
    const end = this.show(loadStayType)
    try {
      return await work
    } finally {
      end()
    }
  }

  /** Returns the way to end this wait; others go on. */
  show(loadStayType = 2): () => void {
    const { top: page } = navigator
    if (!page) return () => {}
    const wait = { page, loadStayType }
    this.waits = [...this.waits, wait]
    return () => this.keepWaits((other) => other !== wait)
  }

  /** Ends all waits. */
  dismiss(): void {
    this.waits = []
  }

  private keepWaits(isAwaited: (wait: LoadingWait) => boolean): void {
    this.waits = this.waits.filter(isAwaited)
  }
}

export const LoadingUtil = new LoadingOverlay()
