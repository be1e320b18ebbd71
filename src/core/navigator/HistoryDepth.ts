/** What the browser's history offers to it. */
export interface BrowserHistory {
  /** How many of our entries lie beneath the present one. */
  depth(): number
  push(depth: number): void
  /** Answers later, through `onMove`. */
  go(steps: number): void
  /** The browser may have shown the way itself, as Safari does when a finger draws the page aside. */
  onPopState(listener: (wasShown?: boolean) => void): void
  onUserClick(listener: () => void): void
  /** The phone's next back comes here instead of to the history. Returns the way to let it go there again. */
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

/** So many backs in a row, without a touch in between, find something to use up. */
const maxSpareEntries = 4

/**
 * Keeps the browser's history as deep as the stack of routes. Walking back takes a while and answers by event,
 * so a new wish waits for the walk that is under way; after a reload the first wish brings an old history down.
 *
 * What a page adds to its history between the user's last back and their next touch, the browser's back passes over,
 * with all that lies beneath: it leaves the app. Until they touch it, back is caught before it gets there.
 */
export class HistoryDepth {
  /** The user went back so many steps, and may have seen it already. */
  onBack: (steps: number, wasShown?: boolean) => void = () => {}

  private targetDepth = 0
  /** How many entries lie above the wanted ones, if they can be added under a touch. */
  private spareDepth = 0
  private currentDepth: number
  /** What is wished meanwhile is seen to afterwards. */
  private isNavigating = false
  private hasUserActivation = false
  private isSkippedByBack: boolean
  private stopInterceptingBack: (() => void) | undefined

  constructor(private readonly browser: BrowserHistory = browserHistory) {
    this.currentDepth = browser.depth()
    // Nobody knows whether an earlier run of the page was touched.
    this.isSkippedByBack = this.hasLeftoverEntries
    browser.onPopState((wasShown) => this.handlePopState(wasShown))
    browser.onUserClick(() => this.handleUserClick())
  }

  /** At the start: an earlier run of the page was stopped while something lay over its first route. */
  get hasLeftoverEntries(): boolean {
    return this.browser.depth() > 0
  }

  setDepth(depth: number): void {
    this.targetDepth = depth
    this.syncHistory()
  }

  /** Whether back stays in the app even where it has nothing to close. */
  preventExit(isHeld: boolean): void {
    this.spareDepth = isHeld ? maxSpareEntries : 0
    this.syncHistory()
  }

  private syncHistory(): void {
    if (this.isNavigating) return
    const most = this.targetDepth + this.spareDepth
    const least = this.hasUserActivation ? most : this.targetDepth + Math.min(this.spareDepth, 1)
    while (this.browser.depth() < least) {
      this.browser.push(this.browser.depth() + 1)
      this.isSkippedByBack = !this.hasUserActivation
    }
    this.currentDepth = this.browser.depth()
    if (this.currentDepth > most) {
      this.isNavigating = true
      this.browser.go(most - this.currentDepth)
    }
    if (this.isSkippedByBack && least > 0)
      this.stopInterceptingBack ??= this.browser.interceptBack(() => this.handleInterceptedBack())
    else this.stopInterceptingBack = void this.stopInterceptingBack?.()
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

  private handlePopState(wasShown?: boolean): void {
    const wasOurs = this.isNavigating
    const steps = this.currentDepth - this.browser.depth()
    this.currentDepth = this.browser.depth()
    this.isNavigating = true
    try {
      if (!wasOurs) this.handleUserNavigation(steps, wasShown)
    } finally {
      this.isNavigating = false
    }
    this.syncHistory()
  }

  private handleUserNavigation(steps: number, wasShown?: boolean): void {
    this.hasUserActivation = false
    if (steps > 0) this.onBack(steps, wasShown)
  }
}
