/** The parts of the browser's history that `HistorySync` uses. */
export interface BrowserHistory {
  /** Number of our entries below the current one. */
  depth(): number
  push(depth: number): void
  /** Asynchronous: `onPopState` reports when it's done. */
  go(steps: number): void
  /** `wasAnimated` is true if the browser has already animated the navigation, like Safari's swipe back. */
  onPopState(listener: (wasAnimated?: boolean) => void): void
  onUserClick(listener: () => void): void
  /** Intercepts the phone's next back, before it reaches the history. Returns a function that stops this. */
  interceptBack(listener: () => void): () => void
}

const browserHistory: BrowserHistory = {
  depth: () => (typeof history === 'undefined' ? 0 : (history.state?.depth ?? 0)),
  push: (depth) => history.pushState({ depth }, ''),
  go: (steps) => history.go(steps),
  onPopState: (listener) => {
    if (typeof window === 'undefined') return
    window.addEventListener('popstate', ({ hasUAVisualTransition }) => listener(hasUAVisualTransition))
  },
  onUserClick: (listener) => {
    if (typeof window !== 'undefined')
      window.addEventListener('click', ({ isTrusted }) => isTrusted && listener(), true)
  },
  interceptBack: (listener) => {
    if (typeof CloseWatcher === 'undefined') return () => {}
    const watcher = new CloseWatcher()
    watcher.onclose = listener
    return () => watcher.destroy()
  },
}

/** How many backs in a row, without a tap in between, stay in the app. */
const maxSpareEntries = 4

/**
 * Keeps the browser's history as deep as the stack of routes. `history.go` is asynchronous, so changes wait until it's
 * done. After a reload, the first change removes old entries.
 *
 * Browsers skip history entries that were added since the last back without a user gesture, together with all entries
 * below, so back would leave the app. Until the user taps, a `CloseWatcher` intercepts back.
 */
export class HistorySync {
  /** The user went back this many steps. `wasAnimated` is true if the browser has already animated it. */
  onBack: (steps: number, wasAnimated?: boolean) => void = () => {}

  private targetDepth = 0
  /** Number of extra entries that catch backs. Without a user gesture, only one of them can be added. */
  private spareDepth = 0
  private currentDepth: number
  /** Changes that are made while this is true are applied afterwards. */
  private isNavigating = false
  private hasUserActivation = false
  private isSkippedByBack: boolean
  private stopInterceptingBack: (() => void) | undefined

  constructor(private readonly browser: BrowserHistory = browserHistory) {
    this.currentDepth = browser.depth()
    // After a reload, nobody knows whether the user had tapped the page.
    this.isSkippedByBack = this.hasLeftoverEntries
    browser.onPopState((wasAnimated) => this.handlePopState(wasAnimated))
    browser.onUserClick(() => this.handleUserClick())
  }

  /** True at startup if the previous page load ended with something open above its first route. */
  get hasLeftoverEntries(): boolean {
    return this.browser.depth() > 0
  }

  setDepth(depth: number): void {
    this.targetDepth = depth
    this.syncHistory()
  }

  /** Makes back stay in the app even if there is nothing to close. */
  preventExit(isPrevented: boolean): void {
    this.spareDepth = isPrevented ? maxSpareEntries : 0
    this.syncHistory()
  }

  private syncHistory(): void {
    if (this.isNavigating) return
    const maxDepth = this.targetDepth + this.spareDepth
    const minDepth = this.hasUserActivation ? maxDepth : this.targetDepth + Math.min(this.spareDepth, 1)
    while (this.browser.depth() < minDepth) {
      this.browser.push(this.browser.depth() + 1)
      this.isSkippedByBack = !this.hasUserActivation
    }
    this.currentDepth = this.browser.depth()
    if (this.currentDepth > maxDepth) {
      this.isNavigating = true
      this.browser.go(maxDepth - this.currentDepth)
    }
    if (this.isSkippedByBack && minDepth > 0) {
      this.stopInterceptingBack ??= this.browser.interceptBack(() => this.handleInterceptedBack())
    } else {
      this.stopInterceptingBack?.()
      this.stopInterceptingBack = undefined
    }
  }

  private handleUserClick(): void {
    this.hasUserActivation = true
    this.isSkippedByBack = false
    this.syncHistory()
  }

  private handleInterceptedBack(): void {
    this.stopInterceptingBack = undefined
    this.onBack(1)
    this.syncHistory()
  }

  private handlePopState(wasAnimated?: boolean): void {
    const isProgrammatic = this.isNavigating
    const steps = this.currentDepth - this.browser.depth()
    this.currentDepth = this.browser.depth()
    this.isNavigating = true
    try {
      if (!isProgrammatic) this.handleUserNavigation(steps, wasAnimated)
    } finally {
      this.isNavigating = false
    }
    this.syncHistory()
  }

  private handleUserNavigation(steps: number, wasAnimated?: boolean): void {
    this.hasUserActivation = false
    if (steps > 0) this.onBack(steps, wasAnimated)
  }
}
