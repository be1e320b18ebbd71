import {
  action,
  compareShallow,
  computed,
  makeObservable,
  observable,
  observableRef,
  observableShallow,
  runInAction,
} from 'mobx'
import type { ReactNode } from 'react'
import { HistorySync } from './HistorySync'

export interface Route {
  /** Starts with a slash, as in "/GroupSetPage". Also identifies the page in analytics. */
  readonly name: string
  /** A page fills the screen. A dialog opens in the middle and a sheet at the bottom, both above the page. */
  readonly kind: 'page' | 'dialog' | 'sheet'
  /** Observable: renders nothing while the code is loading, and throws if loading failed. */
  readonly render: () => ReactNode
  /** The same page with other props is a different route. */
  readonly props?: object | undefined
  /** Loads the code again after an error. */
  readonly retryLoad?: () => void
  /** False for dialogs and sheets that back and taps outside don't close, and for pages that back doesn't close. */
  readonly isDismissible?: boolean
  /** False for pages that don't slide in, and for dialogs with their own backdrop and animation. */
  readonly isAnimated?: boolean
  /** For pages that slide in from the bottom instead of from the side. */
  readonly slidesUp?: boolean
  /** Leaves the focus in the text field below, so that the user can go on typing. */
  readonly keepsKeyboardOpen?: boolean
}

/** A route on the stack. */
export interface RouteEntry extends Route {
  readonly id: number
  /** True while the exit animation is running. */
  isClosing: boolean
}

interface Panel {
  route: RouteEntry
  close: () => void
}

export interface NavigatorObserver {
  didPush?(route: Route, previous: Route | undefined): void
  didPop?(route: Route, previous: Route | undefined): void
  didRemove?(route: Route, previous: Route | undefined): void
  didReplace?(route: Route, old: Route | undefined): void
  /** The user went back, and something was closed. */
  didGoBack?(): void
}

/**
 * The stack of pages, dialogs and sheets. Each route above the first one has its own history entry, so that the phone's
 * back button closes the top route. On the first route, back leaves the app.
 */
export class Navigator {
  /** From bottom to top, including routes whose exit animation is running. */
  entries: RouteEntry[] = []
  /** Rendered off-screen, because it's about to be opened. */
  prerendered: RouteEntry | undefined

  private nextId = 1
  /** Incremented whenever the user starts to go somewhere else. */
  private navigationCount = 0
  private readonly observers = new Set<NavigatorObserver>()
  private readonly resultResolvers = new Map<number, (result: unknown) => void>()
  /** Panels within routes, see `pushBackHandler`. The last one is the first to close. */
  private panels: Panel[] = []
  private onExitAttempt: (() => void) | undefined

  constructor(private readonly history: HistorySync = new HistorySync()) {
    makeObservable(this, {
      entries: observableShallow,
      prerendered: observableRef,
      prerender: action,
      stack: computed,
      top: computed,
      page: computed,
      add: action,
      close: action,
      removeClosedEntry: action,
      replaceAll: action,
    })
    history.onBack = (steps, wasAnimated) => this.goBack(steps, wasAnimated)
  }

  get stack(): RouteEntry[] {
    return this.entries.filter((entry) => !entry.isClosing)
  }

  get top(): RouteEntry | undefined {
    return this.stack.at(-1)
  }

  /** The page that the user is on, even if a dialog or sheet covers it. */
  get page(): RouteEntry | undefined {
    return this.stack.findLast(({ kind }) => kind === 'page')
  }

  /**
   * True on a page that back doesn't close, such as a call. It has its own buttons to leave, which nothing may cover.
   */
  get isBackBlocked(): boolean {
    return this.page?.isDismissible === false
  }

  /** How many times the user can go back before leaving the app. */
  private get depth(): number {
    return Math.max(0, this.stack.length - 1) + this.panels.length
  }

  /** True at startup if the app was stopped with something open above its first page. Users expect to return there. */
  get wasInterrupted(): boolean {
    return this.history.hasLeftoverEntries
  }

  observe(observer: NavigatorObserver): () => void {
    this.observers.add(observer)
    return () => this.observers.delete(observer)
  }

  /** Renders a route off-screen before it's pushed. Returns a function that discards it, unless it has been opened. */
  prerender(route: Route): () => void {
    const entry = this.createEntry(route)
    this.prerendered = entry
    return () =>
      runInAction(() => {
        if (this.prerendered === entry) this.prerendered = undefined
      })
  }

  /** Opens a route. Resolves to the result that it's closed with, or to undefined if the user goes back. */
  push<Result = void>(route: Route): Promise<Result | undefined> {
    const previous = this.top
    const entry = this.add(route)
    const result = this.waitForResult<Result>(entry)
    this.history.setDepth(this.depth)
    for (const observer of this.observers) observer.didPush?.(entry, previous)
    return result
  }

  /**
   * Makes back close a panel within a route before the route itself. Call the returned function when the panel is
   * closed.
   */
  pushBackHandler(close: () => void, route = this.top): () => void {
    if (!route) return () => {}
    const panel = { route, close }
    this.panels.push(panel)
    this.history.setDepth(this.depth)
    return () => {
      if (!this.panels.includes(panel)) return
      this.panels = this.panels.filter((other) => other !== panel)
      this.history.setDepth(this.depth)
    }
  }

  /**
   * Makes back on the first route call `insteadOfLeaving` instead of leaving the app. Returns a function that undoes
   * this.
   */
  interceptExit(insteadOfLeaving: () => void): () => void {
    this.onExitAttempt = insteadOfLeaving
    this.history.preventExit(true)
    return () => {
      if (this.onExitAttempt !== insteadOfLeaving) return
      this.onExitAttempt = undefined
      this.history.preventExit(false)
    }
  }

  /** Closes the top route, but never the first one. */
  pop(result?: unknown): void {
    if (this.stack.length > 1) this.close(this.top!, result)
  }

  /** For the Escape key: closes a panel of the top route, a dialog or a sheet, but never a page. */
  closeTopOverlay(): void {
    const { top } = this
    if (this.closePanel()) this.history.setDepth(this.depth)
    else if (top && top.kind !== 'page' && top.isDismissible !== false) this.pop()
  }

  /** Closes a route anywhere on the stack. Does nothing if it's already closed. */
  remove(entry: RouteEntry, result?: unknown): void {
    if (this.stack.includes(entry)) this.close(entry, result)
  }

  /**
   * Closes a route and those that were opened from it, but keeps a call that the user has answered in the meantime, and
   * everything above the call.
   */
  removeWithRoutesAbove(entry: RouteEntry): void {
    const { stack } = this
    if (!stack.includes(entry)) return
    const routes = stack.slice(stack.indexOf(entry))
    const callIndex = routes.findIndex(
      ({ kind, isDismissible }) => kind === 'page' && isDismissible === false,
    )
    for (const route of routes.slice(0, callIndex < 0 ? undefined : callIndex).reverse()) this.close(route)
  }

  /**
   * For actions that open something after a while. The returned function checks if the user is still waiting for that,
   * which is the case on the same route and on the first page.
   */
  createStillHereCheck(): () => boolean {
    const { top, navigationCount } = this
    const [first] = this.stack
    return () => {
      const isStillWanted = this.navigationCount === navigationCount
      const isSameSession = this.stack[0] === first
      const isOnSameRoute = this.top === top
      const isOnFirstPage = this.page === first
      return isStillWanted && isSameSession && (isOnSameRoute || isOnFirstPage)
    }
  }

  /** Call when the user starts to go somewhere else, so that earlier actions don't open anything any more. */
  cancelPendingNavigation(): void {
    this.navigationCount++
  }

  popToFirst(): void {
    while (this.stack.length > 1) this.pop()
  }

  pushReplacement<Result = void>(route: Route): Promise<Result | undefined> {
    const old = this.top
    const entry = this.add(route)
    const result = this.waitForResult<Result>(entry)
    if (old) this.close(old, undefined, { isSilent: true })
    this.history.setDepth(this.depth)
    for (const observer of this.observers) observer.didReplace?.(entry, old)
    return result
  }

  /** For signing in and out: the new route becomes the only one. */
  replaceAll(route: Route): void {
    const { stack: old, top: oldTop } = this
    this.prerendered = undefined
    const entry = this.add(route)
    for (const oldEntry of old.toReversed()) this.close(oldEntry, undefined, { isSilent: true })
    // After a reload, wait for pages that are reopened in the same task, so that they reuse their history entries.
    if (old.length === 0) queueMicrotask(() => this.history.setDepth(this.depth))
    else this.history.setDepth(0)
    for (const observer of this.observers) observer.didReplace?.(entry, oldTop)
  }

  /** Call when the exit animation has ended. */
  removeClosedEntry(entry: RouteEntry): void {
    this.entries = this.entries.filter((other) => other !== entry)
  }

  /**
   * Puts a route on top of the stack. Uses the prerendered one if it's the same.
   * @internal
   */
  add(route: Route): RouteEntry {
    const { prerendered } = this
    const isPrerendered = prerendered?.name === route.name && compareShallow(prerendered.props, route.props)
    const entry = isPrerendered ? prerendered : this.createEntry(route)
    if (isPrerendered) this.prerendered = undefined
    this.entries.push(entry)
    return entry
  }

  /**
   * If `isSilent` is true, the caller updates the history and notifies the observers.
   * @internal
   */
  close(entry: RouteEntry, result?: unknown, { isSilent = false } = {}): void {
    const wasTop = entry === this.top
    const below = this.stack[this.stack.indexOf(entry) - 1]
    entry.isClosing = true
    this.panels = this.panels.filter(({ route }) => route !== entry)
    this.resultResolvers.get(entry.id)?.(result)
    this.resultResolvers.delete(entry.id)
    if (isSilent) return
    this.history.setDepth(this.depth)
    for (const observer of this.observers) {
      if (wasTop) observer.didPop?.(entry, below)
      else observer.didRemove?.(entry, below)
    }
  }

  private createEntry(route: Route): RouteEntry {
    return observable(
      { ...route, id: this.nextId++, isClosing: false } as RouteEntry,
      { render: false, props: false },
      { deep: false },
    )
  }

  private waitForResult<Result>(entry: RouteEntry): Promise<Result | undefined> {
    return new Promise((resolve) => this.resultResolvers.set(entry.id, resolve as (result: unknown) => void))
  }

  /** Closes the newest panel of the top route. Returns false if there is none. */
  private closePanel(): boolean {
    const panel = this.panels.findLast(({ route }) => route === this.top)
    this.panels = this.panels.filter((other) => other !== panel)
    panel?.close()
    return panel !== undefined
  }

  private goBack(steps: number, wasAnimated = false): void {
    const depthBefore = this.depth
    for (let step = 0; step < steps; step++) {
      if (this.closePanel()) continue
      if (this.stack.length < 2) this.onExitAttempt?.()
      else if (this.top?.isDismissible !== false) this.pop()
    }
    if (wasAnimated)
      for (const entry of this.entries.filter(({ isClosing }) => isClosing)) this.removeClosedEntry(entry)
    this.history.setDepth(this.depth)
    if (this.depth < depthBefore) for (const observer of this.observers) observer.didGoBack?.()
  }
}

export const navigator = new Navigator()
