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
import { HistoryDepth } from './HistoryDepth'

export interface Route {
  /** Begins with a slash, as in "/GroupSetPage"; what analytics and other features know the page by. */
  readonly name: string
  /** A page fills the screen; a dialog stands in its middle, a sheet at its bottom, both over what was there. */
  readonly kind: 'page' | 'dialog' | 'sheet'
  /** Observable: nothing while its code is on its way, and it throws once that got lost. */
  readonly render: () => ReactNode
  /** What it was handed: the same page with other things is another route. */
  readonly props?: object | undefined
  /** For code that got lost. */
  readonly retryLoad?: () => void
  /** Dialogs and sheets close on a tap beside them and on back, unless this is false. */
  readonly isDismissible?: boolean
  /** False for a page that doesn't slide in, and for a dialog with a backdrop and a motion of its own. */
  readonly isAnimated?: boolean
  /** A page that comes from below instead of from the side. */
  readonly slidesUp?: boolean
  /** Somebody at a keyboard goes on writing in what lies beneath. */
  readonly keepsKeyboardOpen?: boolean
}

/** A route on the stack. */
export interface RouteEntry extends Route {
  readonly id: number
  /** True from the moment it was closed until its way out has been shown. */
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
  /** By the phone's back, and something has closed. */
  didGoBack?(): void
}

/**
 * The one stack of pages, dialogs and sheets. Everything above the first route has a history entry of its own,
 * so that the phone's back closes the top one; on the first route, back leaves the app.
 */
export class Navigator {
  /** From the bottom to the top, those on their way out included. */
  entries: RouteEntry[] = []
  /** About to be opened, and drawn already where nobody sees it. */
  prerendered: RouteEntry | undefined

  private nextId = 1
  /** Counts where the user has wanted to go. */
  private navigationCount = 0
  private readonly observers = new Set<NavigatorObserver>()
  private readonly resultResolvers = new Map<number, (result: unknown) => void>()
  /** What routes have open within themselves, as `openWithin` was told; the last is the first to close. */
  private panels: Panel[] = []
  private onExitAttempt: (() => void) | undefined

  constructor(private readonly history: HistoryDepth = new HistoryDepth()) {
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
    history.onBack = (steps, wasShown) => this.goBack(steps, wasShown)
  }

  get stack(): RouteEntry[] {
    return this.entries.filter((entry) => !entry.isClosing)
  }

  get top(): RouteEntry | undefined {
    return this.stack.at(-1)
  }

  /** The page that the user is on, be it under a dialog or a sheet. */
  get page(): RouteEntry | undefined {
    return this.stack.findLast(({ kind }) => kind === 'page')
  }

  /** Back leaves the page open, as a call: it is left by its own buttons, which nothing may cover. */
  get isBackBlocked(): boolean {
    return this.page?.isDismissible === false
  }

  /** How many times back can be pressed before it leaves the app. */
  private get depth(): number {
    return Math.max(0, this.stack.length - 1) + this.panels.length
  }

  /** At the start: the app was stopped while something lay over its first page, and the user expects to be there. */
  get wasInterrupted(): boolean {
    return this.history.hasLeftoverEntries
  }

  observe(observer: NavigatorObserver): () => void {
    this.observers.add(observer)
    return () => this.observers.delete(observer)
  }

  /** Has a route drawn that is about to be pushed. Returns the way to put it away; nothing happens when it is open. */
  prerender(route: Route): () => void {
    const entry = this.createEntry(route)
    this.prerendered = entry
    return () =>
      runInAction(() => {
        if (this.prerendered === entry) this.prerendered = undefined
      })
  }

  /** Resolves to what the route was closed with; undefined when the user just went back. */
  push<Result = void>(route: Route): Promise<Result | undefined> {
    const previous = this.top
    const entry = this.add(route)
    const answer = this.waitForResult<Result>(entry)
    this.history.setDepth(this.depth)
    for (const observer of this.observers) observer.didPush?.(entry, previous)
    return answer
  }

  /**
   * A route, mostly the top one, has opened a panel of its own, which back closes before it. What this returns is to be
   * called when the panel is closed.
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

  /** From now on back doesn't leave the app, but does this. Returns the way to end that. */
  interceptExit(insteadOfLeaving: () => void): () => void {
    this.onExitAttempt = insteadOfLeaving
    this.history.preventExit(true)
    return () => {
      if (this.onExitAttempt !== insteadOfLeaving) return
      this.onExitAttempt = undefined
      this.history.preventExit(false)
    }
  }

  /** Closes the top route. The first one stays: there is nothing beneath it. */
  pop(result?: unknown): void {
    if (this.stack.length > 1) this.close(this.top!, result)
  }

  /** What the Escape key closes: a panel of the top route, or what lies over a page. Pages stay. */
  closeTopOverlay(): void {
    const { top } = this
    if (this.closePanel()) this.history.setDepth(this.depth)
    else if (top && top.kind !== 'page' && top.isDismissible !== false) this.pop()
  }

  /** Closes this route wherever it lies; nothing happens when it is closed already. */
  remove(entry: RouteEntry, result?: unknown): void {
    if (this.stack.includes(entry)) this.close(entry, result)
  }

  /**
   * With whatever was opened from it. A page that back leaves open has come by itself, as a call does that is answered
   * there: it stays, and what lies above it.
   */
  removeWithRoutesAbove(entry: RouteEntry): void {
    const { stack } = this
    if (!stack.includes(entry)) return
    const own = stack.slice(stack.indexOf(entry))
    const call = own.findIndex(({ kind, isDismissible }) => kind === 'page' && isDismissible === false)
    for (const route of own.slice(0, call < 0 ? undefined : call).reverse()) this.close(route)
  }

  /**
   * For what leads somewhere after a while: tells then whether the user still waits for it. They do where they were, and
   * back on the first page.
   */
  createStillHereCheck(): () => boolean {
    const { top, navigationCount } = this
    const [first] = this.stack
    return () =>
      this.navigationCount === navigationCount &&
      this.stack[0] === first &&
      (this.top === top || this.page === first)
  }

  /** The user wants to go elsewhere: what they have asked for before leads nowhere any more. */
  cancelPendingNavigation(): void {
    this.navigationCount++
  }

  popToFirst(): void {
    while (this.stack.length > 1) this.pop()
  }

  pushReplacement<Result = void>(route: Route): Promise<Result | undefined> {
    const old = this.top
    const entry = this.add(route)
    const answer = this.waitForResult<Result>(entry)
    if (old) this.close(old, undefined, true)
    this.history.setDepth(this.depth)
    for (const observer of this.observers) observer.didReplace?.(entry, old)
    return answer
  }

  /** Signing in and out: the new route becomes the only one. */
  replaceAll(route: Route): void {
    const old = this.stack
    this.prerendered = undefined
    const entry = this.add(route)
    for (const gone of old.reverse()) this.close(gone, undefined, true)
    // After a reload, what was open over the first page may follow at once, and has its entry already.
    if (old.length === 0) queueMicrotask(() => this.history.setDepth(this.depth))
    else this.history.setDepth(0)
    for (const observer of this.observers) observer.didReplace?.(entry, old[0])
  }

  /** The view has shown the way out. */
  removeClosedEntry(entry: RouteEntry): void {
    this.entries = this.entries.filter((other) => other !== entry)
  }

  /** @internal */
  add(route: Route): RouteEntry {
    const { prerendered } = this
    const isPrepared = prerendered?.name === route.name && compareShallow(prerendered.props, route.props)
    const entry = isPrepared ? prerendered : this.createEntry(route)
    if (isPrepared) this.prerendered = undefined
    this.entries.push(entry)
    return entry
  }

  /** @internal */
  close(entry: RouteEntry, result?: unknown, isSilent = false): void {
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

  /** The newest one of the top route; false when there is none. */
  private closePanel(): boolean {
    const panel = this.panels.findLast(({ route }) => route === this.top)
    this.panels = this.panels.filter((other) => other !== panel)
    panel?.close()
    return panel !== undefined
  }

  private goBack(steps: number, wasShown = false): void {
    const before = this.depth
    for (let step = 0; step < steps; step++) {
      if (this.closePanel()) continue
      if (this.stack.length < 2) this.onExitAttempt?.()
      else if (this.top?.isDismissible !== false) this.pop()
    }
    if (wasShown)
      for (const entry of this.entries.filter(({ isClosing }) => isClosing)) this.removeClosedEntry(entry)
    this.history.setDepth(this.depth)
    if (this.depth < before) for (const observer of this.observers) observer.didGoBack?.()
  }
}

export const navigator = new Navigator()
