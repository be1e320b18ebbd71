import { makeAutoObservable, observableShallow } from 'mobx'
import { navigator, type RouteEntry } from '../navigator/Navigator'

/** Indicators in the loading overlay: the page's, the app's ring, a small spinner, and the one for creating a game. */
export const LoadStayType = { page: 1, ring: 2, spinner: 3, createGame: 4 } as const

interface LoadingWait {
  /** The route that was on top when loading started. */
  page: RouteEntry
  loadStayType: number
}

/** The loading overlay, which blocks the screen. Several tasks can share it. */
class LoadingOverlay {
  private waits: readonly LoadingWait[] = []

  constructor() {
    makeAutoObservable<this, 'waits'>(this, { waits: observableShallow })
    const endWaitsOfClosedPages = () => this.keepWaits(({ page }) => navigator.stack.includes(page))
    // Going back or closing a page ends what was loading there, even if the app closed it for a tapped notification. A
    // dialog that the app closes and a page that it replaces are steps of the same action, so they keep the overlay.
    navigator.observe({
      didGoBack: endWaitsOfClosedPages,
      didPop: ({ kind }) => kind === 'page' && endWaitsOfClosedPages(),
    })
  }

  /**
   * The indicator to show, see `LoadStayType`. Undefined while something else covers the page that is loading, for
   * example a call or a link that was opened.
   */
  get loadStayType(): number | undefined {
    if (navigator.isBackBlocked) return undefined
    const { top, stack } = navigator
    // A page that was replaced isn't on the stack anymore.
    return this.waits.find(({ page }) => page === top || !stack.includes(page))?.loadStayType
  }

  /** Shows the overlay until `work` settles or the user leaves the current page. */
  async showWhile<T>(work: Promise<T>, loadStayType?: number): Promise<T> {
    const hide = this.show(loadStayType)
    try {
      return await work
    } finally {
      hide()
    }
  }

  /** Returns a function that ends this loading state. Others keep the overlay open. */
  show(loadStayType: number = LoadStayType.ring): () => void {
    const { top: page } = navigator
    if (!page) return () => {}
    const wait = { page, loadStayType }
    this.waits = [...this.waits, wait]
    return () => this.keepWaits((other) => other !== wait)
  }

  /** Ends all loading states. */
  dismiss(): void {
    this.waits = []
  }

  private keepWaits(shouldKeep: (wait: LoadingWait) => boolean): void {
    this.waits = this.waits.filter(shouldKeep)
  }
}

export const LoadingUtil = new LoadingOverlay()
