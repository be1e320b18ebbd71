/** What the browser's history offers to it. */
export interface BrowserHistory {
  /** How many of our entries lie beneath the present one. */
  depth(): number
  push(depth: number): void
  /** Answers later, through `onMove`. */
  go(steps: number): void
  /** The browser may have shown the way itself, as Safari does when a finger draws the page aside. */
  onMove(listener: (wasShown?: boolean) => void): void
  onTouch(listener: () => void): void
  /** The phone's next back comes here instead of to the history. Returns the way to let it go there again. */
  catchBack(listener: () => void): () => void
}

const browserHistory: BrowserHistory = {
  depth: () => (typeof history === 'undefined' ? 0 : (history.state?.depth ?? 0)),
  push: (depth) => history.pushState({ depth }, ''),
  go: (steps) => history.go(steps),
  onMove: (listener) => {
    if (typeof window === 'undefined') return
    window.addEventListener('popstate', ({ hasUAVisualTransition }) => listener(hasUAVisualTransition))
  },
  onTouch: (listener) => {
    if (typeof window !== 'undefined')
      window.addEventListener('click', ({ isTrusted }) => isTrusted && listener(), true)
  },
  catchBack: (listener) => {
    if (typeof CloseWatcher === 'undefined') return () => {}
    const watcher = new CloseWatcher()
    watcher.onclose = listener
    return () => watcher.destroy()
  },
}

/** So many backs in a row, without a touch in between, find something to use up. */
const spareEntries = 4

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

  private wanted = 0
  /** How many entries lie above the wanted ones, if they can be added under a touch. */
  private spare = 0
  private present: number
  /** What is wished meanwhile is seen to afterwards. */
  private isMoving = false
  private isTouched = false
  private isPassedOver: boolean
  private letBackGo: (() => void) | undefined

  constructor(private readonly browser: BrowserHistory = browserHistory) {
    this.present = browser.depth()
    // Nobody knows whether an earlier run of the page was touched.
    this.isPassedOver = this.isLeftOver
    browser.onMove((wasShown) => this.moved(wasShown))
    browser.onTouch(() => this.touched())
  }

  /** At the start: an earlier run of the page was stopped while something lay over its first route. */
  get isLeftOver(): boolean {
    return this.browser.depth() > 0
  }

  follow(depth: number): void {
    this.wanted = depth
    this.settle()
  }

  /** Whether back stays in the app even where it has nothing to close. */
  hold(isHeld: boolean): void {
    this.spare = isHeld ? spareEntries : 0
    this.settle()
  }

  private settle(): void {
    if (this.isMoving) return
    const most = this.wanted + this.spare
    const least = this.isTouched ? most : this.wanted + Math.min(this.spare, 1)
    while (this.browser.depth() < least) {
      this.browser.push(this.browser.depth() + 1)
      this.isPassedOver = !this.isTouched
    }
    this.present = this.browser.depth()
    if (this.present > most) {
      this.isMoving = true
      this.browser.go(most - this.present)
    }
    if (this.isPassedOver && least > 0) this.letBackGo ??= this.browser.catchBack(() => this.caughtBack())
    else this.letBackGo = void this.letBackGo?.()
  }

  private touched(): void {
    this.isTouched = true
    this.isPassedOver = false
    this.settle()
  }

  private caughtBack(): void {
    this.letBackGo = undefined
    this.onBack(1)
    this.settle()
  }

  private moved(wasShown?: boolean): void {
    const wasOurs = this.isMoving
    const steps = this.present - this.browser.depth()
    this.present = this.browser.depth()
    this.isMoving = true
    try {
      if (!wasOurs) this.userMoved(steps, wasShown)
    } finally {
      this.isMoving = false
    }
    this.settle()
  }

  private userMoved(steps: number, wasShown?: boolean): void {
    this.isTouched = false
    if (steps > 0) this.onBack(steps, wasShown)
  }
}
