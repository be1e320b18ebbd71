/** What the browser's history offers to it. */
export interface BrowserHistory {
  /** How many of our entries lie beneath the present one. */
  depth(): number
  push(depth: number): void
  /** Answers later, through `onMove`. */
  go(steps: number): void
  onMove(listener: () => void): void
}

const browserHistory: BrowserHistory = {
  depth: () => (typeof history === 'undefined' ? 0 : (history.state?.depth ?? 0)),
  push: (depth) => history.pushState({ depth }, ''),
  go: (steps) => history.go(steps),
  onMove: (listener) => {
    if (typeof window !== 'undefined') window.addEventListener('popstate', listener)
  },
}

/**
 * Keeps the browser's history as deep as the stack of routes. Walking back takes a while and answers by event,
 * so a new wish waits for the walk that is under way; after a reload the first wish brings an old history down.
 */
export class HistoryDepth {
  /** The user went back to this depth. */
  onBack: (depth: number) => void = () => {}

  private wanted = 0
  private isWalking = false

  constructor(private readonly browser: BrowserHistory = browserHistory) {
    browser.onMove(() => this.moved())
  }

  /** At the start: an earlier run of the page was stopped while something lay over its first route. */
  get isLeftOver(): boolean {
    return this.browser.depth() > 0
  }

  follow(depth: number): void {
    this.wanted = depth
    this.settle()
  }

  private settle(): void {
    if (this.isWalking) return
    while (this.browser.depth() < this.wanted) this.browser.push(this.browser.depth() + 1)
    const surplus = this.browser.depth() - this.wanted
    if (surplus > 0) {
      this.isWalking = true
      this.browser.go(-surplus)
    }
  }

  private moved(): void {
    const wasOurs = this.isWalking
    this.isWalking = false
    if (!wasOurs && this.browser.depth() < this.wanted) this.onBack(this.browser.depth())
    this.settle()
  }
}
