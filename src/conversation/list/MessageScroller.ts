import { reaction, runInAction } from 'mobx'
import { flushSync } from 'react-dom'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { GroupChatMessageController } from '../controller/GroupChatMessageController'
import type { MessageSections } from './MessageSections'
import { NearViewportObserver } from './NearViewportObserver'

/** So close to the newest end that the user means to be there; in pixels. */
const snapDistance = 24
/** How long nothing has to move until a list counts as lying still. */
const settleDelay = 300
/** On a busy phone that may be a single frame, after which much has yet to be drawn. */
const minSettledFrames = 6
const settleTimeout = 10_000
/** Until a keyboard that was open before the phone was turned is open again. */
const rotationKeyboardTimeout = 1500
/** The browser takes as long to find out what a finger has tapped that was just lifted. */
const tapDelay = 100
/** How many screens before the oldest message the next page is asked for. */
const prefetchScreens = 2
/** Between two movements of a list that was thrown, in milliseconds. */
const maxScrollEventInterval = 100
/** Safari's does from 27 on. */
const supportsScrollAnchoring = () => CSS.supports('overflow-anchor', 'auto')

/**
 * Moves a conversation's messages. The list is laid out from its newest end, which is scroll offset 0; older ones lie at
 * negative offsets. With that the browser itself stays at the newest end when it is there, and elsewhere keeps to the
 * pixel what is being read, whatever comes, goes or grows around it. Where it doesn't, `holdLowest` does.
 */
export class MessageScroller {
  readonly sectionObserver = new NearViewportObserver(1.3)
  readonly groupObserver = new NearViewportObserver(3.5)
  private view!: HTMLElement
  private list!: HTMLElement
  private newestRow: { row: Element; height: number } | undefined
  /** The lowest row in sight, and how much of it there is to be seen; missing at the newest end. */
  private anchorRow: { name: string; share: number; height: number } | undefined
  /** Where `holdLowest` has put the list, and when anything else last moved it. */
  private anchoredScrollTop: number | undefined
  private lastScrolledAt = Number.NEGATIVE_INFINITY
  private width = 0
  /** Where the list begins on its page, as that is laid out: what unfolds or slides in is seen elsewhere for a moment. */
  private listTop = 0
  private anchorAbort = new AbortController()
  private rotatedAt = Number.NEGATIVE_INFINITY
  /** Settled when the rows have their new heights. */
  private pendingRotation: Promise<void> | undefined
  private slideAnimation: { distance: number; animation: Animation } | undefined
  /** Nothing may glide away under the finger. */
  private isTouching = false
  private touchEndTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly controller: GroupChatMessageController,
    private readonly sections: MessageSections,
  ) {}

  /** Returns the way to stop. */
  attach(view: HTMLElement): () => void {
    this.view = view
    this.list = view.firstElementChild as HTMLElement
    const grown = new ResizeObserver(() => this.handleResize())
    grown.observe(this.list)
    grown.observe(view)
    const stopWatching = [this.sectionObserver.start(view), this.groupObserver.start(view)]
    const stopFollowing = reaction(
      () => this.controller.messageList[0],
      (newest) => newest?.sendStatus === 'create' && this.scrollToNewest(),
    )
    // A page that brings nothing new doesn't have the list grow. What it brings has its height after a frame: an app out of
    // sight has none, and would fetch all that was ever said. Measured between two frames, the list would jump.
    const stopLoading = reaction(
      () => this.controller.history.isLoadingHistory,
      (isLoading) => !isLoading && requestAnimationFrame(() => requestAnimationFrame(() => this.loadOlder())),
    )
    view.addEventListener('scroll', this.handleScroll, { passive: true })
    view.addEventListener('scrollend', this.handleScrollEnd)
    view.addEventListener('pointerdown', this.handlePointerDown)
    // What it lay on may be gone when it is lifted; it is cancelled when it begins to scroll.
    for (const end of ['pointerup', 'pointercancel']) addEventListener(end, this.handlePointerUp, true)
    return () => {
      grown.disconnect()
      for (const stop of stopWatching) stop()
      stopFollowing()
      stopLoading()
      view.removeEventListener('scroll', this.handleScroll)
      view.removeEventListener('scrollend', this.handleScrollEnd)
      view.removeEventListener('pointerdown', this.handlePointerDown)
      for (const end of ['pointerup', 'pointercancel']) removeEventListener(end, this.handlePointerUp, true)
    }
  }

  scrollToNewest({ isAnimated = true } = {}): void {
    const { distanceFromNewest, view } = this
    this.anchorAbort.abort()
    if (distanceFromNewest === 0) return
    this.renderAround(this.sections.allSections.length - 1)
    view.scrollTop = 0
    if (isAnimated) this.slideIn(Math.min(distanceFromNewest, view.clientHeight))
  }

  /** Whoever begins to write wants to see the newest; but a turn of the phone has the keyboard go and come, too. */
  handleKeyboardShown(): void {
    if (performance.now() - this.rotatedAt > rotationKeyboardTimeout)
      this.scrollToNewest({ isAnimated: false })
  }

  /** Resolves when the message stands in the middle of the screen. */
  async scrollToMessage(message: GroupChatMessageModel): Promise<void> {
    const { view } = this
    this.renderAround(this.sections.allSections.findIndex(({ messages }) => messages.includes(message)))
    const row = this.rowOf(message)
    if (!row) return
    const distance = getCenterY(row) - getCenterY(view)
    const isNear = Math.abs(distance) < view.clientHeight
    view.scrollBy({ top: distance, behavior: isNear ? 'smooth' : 'instant' })
    if (isNear) await waitForScrollEnd(view)
    void this.anchorWhileSettling(() => {
      // What was far a moment ago may be left out once more before it is drawn for good.
      const part = this.rowOf(message) ?? this.sectionOf(message)
      return part && getCenterY(part) - getCenterY(view)
    })
  }

  /**
   * Keeps a part of the list in its place, until the user scrolls. The sections around it get their real heights only
   * now that they are near, and would move it once more.
   */
  private async anchorWhileSettling(distance: () => number | null | undefined): Promise<void> {
    const { view } = this
    this.anchorAbort.abort()
    const touched = new AbortController()
    this.anchorAbort = touched
    for (const event of ['touchstart', 'wheel', 'keydown']) {
      view.addEventListener(event, () => touched.abort(), { passive: true, signal: touched.signal })
    }
    const start = performance.now()
    let moved = start
    let framesStill = 0
    while (view.isConnected) {
      const now = await new Promise(requestAnimationFrame)
      if (touched.signal.aborted || now - start > settleTimeout) break
      if (framesStill >= minSettledFrames && now - moved > settleDelay) break
      framesStill++
      const left = distance()
      if (typeof left !== 'number') break
      const before = view.scrollTop
      if (Math.abs(left) >= 1) view.scrollBy({ top: left, behavior: 'instant' })
      if (this.isRenderedAround() && view.scrollTop === before) continue
      moved = now
      framesStill = 0
    }
    touched.abort()
  }

  /** The phone was turned: all rows have other heights, and what was read would be somewhere else. */
  private handleRotation(): void {
    const { anchorRow, view } = this
    if (!anchorRow || this.distanceFromNewest === 0) return
    const distance = () => {
      const row = view.querySelector(`[data-message="${anchorRow.name}"]`)
      if (!row) return undefined
      // For `holdLowest`, once the phone lies still.
      anchorRow.height = this.distanceToListEnd(row)
      const { top, height } = row.getBoundingClientRect()
      return top + height * anchorRow.share - view.getBoundingClientRect().bottom
    }
    this.rotatedAt = performance.now()
    view.scrollTop += distance() ?? 0
    const turn = this.anchorWhileSettling(distance).then(() => {
      if (this.pendingRotation === turn) this.pendingRotation = undefined
    })
    this.pendingRotation = turn
  }

  private updateAnchorRow(): void {
    const end = this.view.getBoundingClientRect().bottom
    const rows =
      this.distanceFromNewest > 0 ? [...this.view.querySelectorAll<HTMLElement>('[data-message]')] : []
    const row = rows.findLast((row) => row.getBoundingClientRect().top < end)
    const { top = 0, height = 1 } = row?.getBoundingClientRect() ?? {}
    this.anchorRow = row && {
      name: row.dataset.message!,
      share: (end - top) / height,
      height: this.distanceToListEnd(row),
    }
  }

  /** In the browser's place: what comes, goes or grows below leaves the lowest row in sight where it is. */
  private restoreAnchor(): void {
    const { anchorRow, view } = this
    const row = anchorRow && view.querySelector(`[data-message="${anchorRow.name}"]`)
    // To be put somewhere would stop a list that was thrown.
    if (!row || performance.now() - this.lastScrolledAt < maxScrollEventInterval) {
      this.updateAnchorRow()
      return
    }
    const { scrollTop } = view
    view.scrollTop -= this.distanceToListEnd(row) - anchorRow.height
    this.anchoredScrollTop = view.scrollTop
    // It goes by whole pixels: what is left comes with the next growth.
    anchorRow.height += scrollTop - this.anchoredScrollTop
  }

  /** From the row's upper edge to the newest end. */
  private distanceToListEnd(row: Element): number {
    return this.list.getBoundingClientRect().bottom - row.getBoundingClientRect().top
  }

  /** Returns the way back to what is on the screen now. */
  savePosition(): () => void {
    const { scrollTop } = this.view
    return () => {
      this.view.scrollTop = scrollTop
    }
  }

  /** Asks for the next page of history when the user comes near the oldest message, or when there is room for it. */
  loadOlder(): void {
    const { history } = this.controller
    const { scrollHeight, clientHeight } = this.view
    const left = scrollHeight - clientHeight - this.distanceFromNewest
    // Gone, or out of sight.
    if (clientHeight === 0) return
    if (
      !history.hasStartedLoading ||
      history.noMoreHistory ||
      history.isLoadingHistory ||
      left > prefetchScreens * clientHeight
    )
      return
    // The shown ones are few because the user wants no more.
    if (this.controller.isCompactMode) return
    void history.getHistoryMessage()
  }

  /** No section within a screen's height is still left out. */
  private isRenderedAround(): boolean {
    const { top, bottom, height } = this.view.getBoundingClientRect()
    return ![...this.view.querySelectorAll(':is([data-chapter], [data-section]):empty')].some((part) => {
      const place = part.getBoundingClientRect()
      return place.bottom > top - height && place.top < bottom + height
    })
  }

  private rowOf({ key }: GroupChatMessageModel): Element | null {
    return this.view.querySelector(`[data-message="${key}"]`)
  }

  private sectionOf(message: GroupChatMessageModel): Element | null {
    const section = this.sections.allSections.find(({ messages }) => messages.includes(message))
    const { key, groupKey } = section ?? {}
    return (
      this.view.querySelector(`[data-section="${key}"]`) ??
      this.view.querySelector(`[data-chapter="${groupKey}"]`)
    )
  }

  /** How far the newest message is away. Messages may come before there is a list to show them. */
  private get distanceFromNewest(): number {
    return this.view ? Math.max(0, -this.view.scrollTop) : 0
  }

  private readonly handleScroll = () => {
    // Up to a pixel beyond the end, where heights are fractions: from there the browser wouldn't follow what arrives.
    if (this.view.scrollTop > 0) this.view.scrollTop = 0
    this.loadOlder()
    const isHeld = this.view.scrollTop === this.anchoredScrollTop
    if (!isHeld) this.lastScrolledAt = performance.now()
    // Turned while it glides, it has its new width already, and `follow` has yet to hear of that.
    if (!isHeld && !this.pendingRotation && this.list.offsetWidth === this.width) this.updateAnchorRow()
    const isFar = this.distanceFromNewest > window.innerHeight
    if (isFar === this.controller.showScrollToBottom) return
    runInAction(() => {
      this.controller.showScrollToBottom = isFar
    })
  }

  private readonly handleScrollEnd = () => {
    if (this.distanceFromNewest > 0 && this.distanceFromNewest < snapDistance)
      this.view.scrollTo({ top: 0, behavior: 'smooth' })
  }

  private readonly handlePointerDown = () => {
    clearTimeout(this.touchEndTimer)
    this.isTouching = true
    const { animation } = this.slideAnimation ?? {}
    if (animation?.playState === 'running') animation.pause()
  }

  private readonly handlePointerUp = () => {
    clearTimeout(this.touchEndTimer)
    this.touchEndTimer = setTimeout(() => {
      this.isTouching = false
      const { animation } = this.slideAnimation ?? {}
      if (animation?.playState === 'paused') animation.play()
    }, tapDelay)
  }

  /** At the newest end, what arrives or grows pushes the others up gently. */
  private handleResize(): void {
    const { newestRow, list, view } = this
    const growth = newestRow?.row.isConnected ? this.distanceToListEnd(newestRow.row) - newestRow.height : 0
    const row = list.lastElementChild?.lastElementChild?.lastElementChild
    this.newestRow = row ? { row, height: this.distanceToListEnd(row) } : undefined
    this.loadOlder()
    const { width, listTop } = this
    // It has neither while it is out of sight.
    this.width = list.offsetWidth || width
    this.listTop = view.parentElement!.offsetTop || listTop
    const sinking = this.listTop - listTop
    if (width !== this.width) this.handleRotation()
    else if (this.distanceFromNewest > 0 && !this.pendingRotation && !supportsScrollAnchoring())
      this.restoreAnchor()
    // A call's banner has come or gone, say, and the browser has held what is read by the list's upper edge.
    else if (sinking !== 0 && this.distanceFromNewest > 0 && !this.pendingRotation) {
      view.scrollTop += sinking
      this.updateAnchorRow()
    }
    if (growth <= 0 || this.distanceFromNewest > 0 || width !== this.width) return
    // In a short conversation there is room below, and nothing moves.
    this.slideIn(Math.min(growth, list.offsetHeight - view.clientHeight, view.clientHeight))
    if (row !== newestRow?.row) row?.animate([{ opacity: 0 }, { opacity: 1 }], 200)
  }

  /**
   * Lets the list, already in its place, appear to come from so many pixels below it. It starts from where the last
   * such way has got to: Chrome would draw two that add up on the page's own thread, frame by frame.
   */
  private slideIn(distance: number): void {
    if (distance <= 0) return
    const last = this.slideAnimation
    const progress = last?.animation.effect?.getComputedTiming().progress ?? 1
    const start = distance + (last?.distance ?? 0) * (1 - progress)
    last?.animation.cancel()
    const easing = 'cubic-bezier(0.2, 0.8, 0.3, 1)'
    const way = [{ transform: `translateY(${start}px)` }, { transform: 'none' }]
    const animation = this.list.animate(way, { duration: 240, easing })
    if (this.isTouching) animation.pause()
    this.slideAnimation = { distance: start, animation }
  }

  /** So that the screen is full the moment it gets there. */
  private renderAround(index: number): void {
    const near = this.sections.allSections.slice(Math.max(0, index - 1), index + 2)
    flushSync(() => this.groupObserver.renderNow(near.map(({ groupKey }) => groupKey)))
    flushSync(() => this.sectionObserver.renderNow(near.map(({ key }) => key)))
  }
}

function getCenterY(element: Element): number {
  const { top, bottom } = element.getBoundingClientRect()
  return (top + bottom) / 2
}

const waitForScrollEnd = (view: HTMLElement) =>
  new Promise<void>((resolve) => {
    view.addEventListener('scrollend', () => resolve(), { once: true })
    // Nothing moves when it is there already.
    setTimeout(resolve, 500)
  })
