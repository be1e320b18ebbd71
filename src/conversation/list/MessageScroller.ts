import { reaction, runInAction } from 'mobx'
import { flushSync } from 'react-dom'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { GroupChatMessageController } from '../controller/GroupChatMessageController'
import type { MessageChunks } from './MessageChunks'
import { NearViewportObserver } from './NearViewportObserver'

/** Distance from the newest end, in px, within which the list snaps to it. */
const snapDistance = 24
/** How long the list has to stay still to count as settled, in ms. */
const settleDelay = 300
/** Required in addition to `settleDelay`, which may be a single frame on a busy phone with much left to render. */
const minSettledFrames = 6
const settleTimeout = 10_000
/** Time within which the keyboard reopens after the phone was rotated, in ms. */
const rotationKeyboardTimeout = 1500
/** Time that browsers need after a finger was lifted to find out what it has tapped, in ms. */
const tapDelay = 100
/** The next page is loaded when the oldest message is this many screens away. */
const prefetchScreens = 2
/** Time between two scroll events during momentum scrolling, in ms. */
const maxScrollEventInterval = 100
/** How long to wait for a `scrollend` event, in ms. */
const scrollEndTimeout = 500
/** Safari supports scroll anchoring from version 27 on. */
const supportsScrollAnchoring = () => CSS.supports('overflow-anchor', 'auto')

/**
 * Scrolls a conversation's messages. The list is laid out in reverse: scroll offset 0 is the newest end, and older
 * messages have negative offsets. This way, browsers stay at the newest end by themselves, and elsewhere scroll
 * anchoring keeps the visible messages in place. `restoreAnchor` does that in browsers without scroll anchoring.
 */
export class MessageScroller {
  readonly chunkObserver = new NearViewportObserver(1.3)
  readonly chunkGroupObserver = new NearViewportObserver(3.5)
  private view!: HTMLElement
  private list!: HTMLElement
  private newestRow: { row: Element; height: number } | undefined
  /** The lowest visible row, and which share of it is visible. Undefined at the newest end. */
  private anchorRow: { key: string; visibleShare: number; distanceToEnd: number } | undefined
  /** The scroll offset that `restoreAnchor` has set. */
  private anchoredScrollTop: number | undefined
  /** Time of the last scroll event that `restoreAnchor` didn't cause. */
  private lastScrolledAt = Number.NEGATIVE_INFINITY
  private width = 0
  /** Layout offset of the list on its page. Unlike the visible position, it isn't affected by animations. */
  private listTop = 0
  private anchorAbort = new AbortController()
  private rotatedAt = Number.NEGATIVE_INFINITY
  /** Resolves when the rows have their new heights after a rotation. */
  private pendingRotation: Promise<void> | undefined
  private slideAnimation: { distance: number; animation: Animation } | undefined
  /** While true, the slide-in animation is paused, so that nothing moves under the finger. */
  private isTouching = false
  private touchEndTimer: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly controller: GroupChatMessageController,
    private readonly chunks: MessageChunks,
  ) {}

  /** Attaches to the scroll container. Returns a cleanup function. */
  attach(view: HTMLElement): () => void {
    this.view = view
    this.list = view.firstElementChild as HTMLElement
    const resizeObserver = new ResizeObserver(() => this.handleResize())
    resizeObserver.observe(this.list)
    resizeObserver.observe(view)
    const stopObservers = [this.chunkObserver.start(view), this.chunkGroupObserver.start(view)]
    // Scroll to a message that the user has just sent.
    const stopFollowing = reaction(
      () => this.controller.messageList[0],
      (newest) => newest?.sendStatus === 'create' && this.scrollToNewest(),
    )
    // A page without new messages doesn't resize the list, so check after every page whether to load more. After two
    // frames, because measuring between frames would make the list jump, and rows have no height until the next frame.
    // In the background there are no frames, which prevents loading the whole history.
    const stopLoading = reaction(
      () => this.controller.history.isLoadingHistory,
      (isLoading) =>
        !isLoading && requestAnimationFrame(() => requestAnimationFrame(() => this.loadOlderIfNeeded())),
    )
    view.addEventListener('scroll', this.handleScroll, { passive: true })
    view.addEventListener('scrollend', this.handleScrollEnd)
    view.addEventListener('pointerdown', this.handlePointerDown)
    // On the window, because the touched element may be gone by then. Scrolling cancels the pointer.
    for (const type of ['pointerup', 'pointercancel']) addEventListener(type, this.handlePointerUp, true)
    return () => {
      resizeObserver.disconnect()
      for (const stop of stopObservers) stop()
      stopFollowing()
      stopLoading()
      view.removeEventListener('scroll', this.handleScroll)
      view.removeEventListener('scrollend', this.handleScrollEnd)
      view.removeEventListener('pointerdown', this.handlePointerDown)
      for (const type of ['pointerup', 'pointercancel']) removeEventListener(type, this.handlePointerUp, true)
    }
  }

  scrollToNewest({ isAnimated = true } = {}): void {
    const { distanceFromNewest, view } = this
    this.anchorAbort.abort()
    if (distanceFromNewest === 0) return
    this.renderAround(this.chunks.allChunks.length - 1)
    view.scrollTop = 0
    if (isAnimated) this.slideIn(Math.min(distanceFromNewest, view.clientHeight))
  }

  /** Scrolls to the newest message when the user starts to type. Ignores keyboards that reopen after a rotation. */
  handleKeyboardShown(): void {
    if (performance.now() - this.rotatedAt > rotationKeyboardTimeout)
      this.scrollToNewest({ isAnimated: false })
  }

  /** Resolves when the message is in the middle of the screen. */
  async scrollToMessage(message: GroupChatMessageModel): Promise<void> {
    const { view } = this
    this.renderAround(this.chunks.allChunks.findIndex(({ messages }) => messages.includes(message)))
    const row = this.rowOf(message)
    if (!row) return
    const distanceFromCenter = getCenterY(row) - getCenterY(view)
    const isNear = Math.abs(distanceFromCenter) < view.clientHeight
    view.scrollBy({ top: distanceFromCenter, behavior: isNear ? 'smooth' : 'instant' })
    if (isNear) await waitForScrollEnd(view)
    void this.anchorWhileSettling(() => {
      // A message that was far away may be unmounted once more before it is rendered for good.
      const element = this.rowOf(message) ?? this.chunkOf(message)
      return element && getCenterY(element) - getCenterY(view)
    })
  }

  /**
   * Keeps a part of the list in place until the user scrolls or the list has settled. The chunks around it would move
   * it, because they are only now rendered and get their real heights. `getOffset` returns how far it is from its
   * place, or nothing once it's gone.
   */
  private async anchorWhileSettling(getOffset: () => number | null | undefined): Promise<void> {
    const { view } = this
    this.anchorAbort.abort()
    const abortController = new AbortController()
    this.anchorAbort = abortController
    for (const event of ['touchstart', 'wheel', 'keydown']) {
      view.addEventListener(event, () => abortController.abort(), {
        passive: true,
        signal: abortController.signal,
      })
    }
    const startedAt = performance.now()
    let lastMovedAt = startedAt
    let settledFrames = 0
    while (view.isConnected) {
      const now = await new Promise(requestAnimationFrame)
      if (abortController.signal.aborted || now - startedAt > settleTimeout) break
      if (settledFrames >= minSettledFrames && now - lastMovedAt > settleDelay) break
      settledFrames++
      const offset = getOffset()
      if (typeof offset !== 'number') break
      const previousScrollTop = view.scrollTop
      if (Math.abs(offset) >= 1) view.scrollBy({ top: offset, behavior: 'instant' })
      if (this.isRenderedAround() && view.scrollTop === previousScrollTop) continue
      lastMovedAt = now
      settledFrames = 0
    }
    abortController.abort()
  }

  /** Keeps the visible messages in view after a rotation, which changes the heights of all rows. */
  private handleRotation(): void {
    const { anchorRow, view } = this
    if (!anchorRow || this.distanceFromNewest === 0) return
    const getOffset = () => {
      const row = view.querySelector(`[data-message="${anchorRow.key}"]`)
      if (!row) return undefined
      // For `restoreAnchor`, once the list has settled.
      anchorRow.distanceToEnd = this.distanceToListEnd(row)
      const { top, height } = row.getBoundingClientRect()
      return top + height * anchorRow.visibleShare - view.getBoundingClientRect().bottom
    }
    this.rotatedAt = performance.now()
    view.scrollTop += getOffset() ?? 0
    const rotation = this.anchorWhileSettling(getOffset).then(() => {
      if (this.pendingRotation === rotation) this.pendingRotation = undefined
    })
    this.pendingRotation = rotation
  }

  /** Remembers the lowest visible row, which has to stay in place. */
  private updateAnchorRow(): void {
    const viewBottom = this.view.getBoundingClientRect().bottom
    const rows =
      this.distanceFromNewest > 0 ? [...this.view.querySelectorAll<HTMLElement>('[data-message]')] : []
    const row = rows.findLast((row) => row.getBoundingClientRect().top < viewBottom)
    const { top = 0, height = 1 } = row?.getBoundingClientRect() ?? {}
    this.anchorRow = row && {
      key: row.dataset.message!,
      visibleShare: (viewBottom - top) / height,
      distanceToEnd: this.distanceToListEnd(row),
    }
  }

  /** Does the work of scroll anchoring: keeps the lowest visible row in place when anything below it changes. */
  private restoreAnchor(): void {
    const { anchorRow, view } = this
    const row = anchorRow && view.querySelector(`[data-message="${anchorRow.key}"]`)
    // Leave the list alone while it's scrolling, because setting the scroll offset would stop momentum scrolling.
    if (!row || performance.now() - this.lastScrolledAt < maxScrollEventInterval) {
      this.updateAnchorRow()
      return
    }
    const { scrollTop } = view
    view.scrollTop -= this.distanceToListEnd(row) - anchorRow.distanceToEnd
    this.anchoredScrollTop = view.scrollTop
    // `scrollTop` rounds to whole pixels. Carry the remainder over.
    anchorRow.distanceToEnd += scrollTop - this.anchoredScrollTop
  }

  /** Distance from the row's top edge to the newest end of the list. */
  private distanceToListEnd(row: Element): number {
    return this.list.getBoundingClientRect().bottom - row.getBoundingClientRect().top
  }

  /** Returns a function that restores the current scroll position. */
  savePosition(): () => void {
    const { scrollTop } = this.view
    return () => {
      this.view.scrollTop = scrollTop
    }
  }

  /** Loads the next page of history when the user gets close to the oldest message, or when the list isn't full. */
  loadOlderIfNeeded(): void {
    const { history } = this.controller
    const { scrollHeight, clientHeight } = this.view
    const distanceToOldest = scrollHeight - clientHeight - this.distanceFromNewest
    // The view was removed or is hidden.
    if (clientHeight === 0) return
    const isFarFromOldest = distanceToOldest > prefetchScreens * clientHeight
    const canLoadMore = history.hasStartedLoading && !history.noMoreHistory && !history.isLoadingHistory
    if (!canLoadMore || isFarFromOldest) return
    // Compact mode shows only a few messages on purpose.
    if (this.controller.isCompactMode) return
    void history.getHistoryMessage()
  }

  /** True if all chunks within a screen's height of the viewport are rendered. */
  private isRenderedAround(): boolean {
    const { top, bottom, height } = this.view.getBoundingClientRect()
    return ![...this.view.querySelectorAll(':is([data-chunk-group], [data-chunk]):empty')].some((element) => {
      const bounds = element.getBoundingClientRect()
      return bounds.bottom > top - height && bounds.top < bottom + height
    })
  }

  private rowOf({ key }: GroupChatMessageModel): Element | null {
    return this.view.querySelector(`[data-message="${key}"]`)
  }

  private chunkOf(message: GroupChatMessageModel): Element | null {
    const chunk = this.chunks.allChunks.find(({ messages }) => messages.includes(message))
    if (!chunk) return null
    return (
      this.view.querySelector(`[data-chunk="${chunk.key}"]`) ??
      this.view.querySelector(`[data-chunk-group="${chunk.groupKey}"]`)
    )
  }

  /** Distance from the newest end in px, or 0 if the list isn't attached yet. */
  private get distanceFromNewest(): number {
    return this.view ? Math.max(0, -this.view.scrollTop) : 0
  }

  private readonly handleScroll = () => {
    // With fractional heights, browsers may scroll up to a pixel beyond the end, where they wouldn't follow new
    // messages.
    if (this.view.scrollTop > 0) this.view.scrollTop = 0
    this.loadOlderIfNeeded()
    const isAnchoring = this.view.scrollTop === this.anchoredScrollTop
    if (!isAnchoring) this.lastScrolledAt = performance.now()
    // After a rotation during scrolling, the list may have its new width before `handleResize` is called. The anchor
    // row must stay the one from before the rotation.
    if (!isAnchoring && !this.pendingRotation && this.list.offsetWidth === this.width) this.updateAnchorRow()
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

  /**
   * At the newest end, animates how new or growing messages push up the others. Elsewhere, keeps the visible messages
   * in place.
   */
  private handleResize(): void {
    const { newestRow, list, view } = this
    // How far the row that was the newest has been pushed up, by new messages or by its own growth.
    const growth = newestRow?.row.isConnected ? this.distanceToListEnd(newestRow.row) - newestRow.height : 0
    const lastRow = list.lastElementChild?.lastElementChild?.lastElementChild
    this.newestRow = lastRow ? { row: lastRow, height: this.distanceToListEnd(lastRow) } : undefined
    this.loadOlderIfNeeded()
    const { width: previousWidth, listTop: previousListTop } = this
    // While the list is hidden, its width and offset are 0.
    this.width = list.offsetWidth || previousWidth
    this.listTop = view.parentElement!.offsetTop || previousListTop
    const hasNewWidth = previousWidth !== this.width
    const listTopChange = this.listTop - previousListTop
    if (hasNewWidth) this.handleRotation()
    else if (this.distanceFromNewest > 0 && !this.pendingRotation && !supportsScrollAnchoring())
      this.restoreAnchor()
    // Something above the list, such as a call banner, has appeared or disappeared. Browsers keep the messages in place
    // relative to the list's top edge, so move them back.
    else if (listTopChange !== 0 && this.distanceFromNewest > 0 && !this.pendingRotation) {
      view.scrollTop += listTopChange
      this.updateAnchorRow()
    }
    if (growth <= 0 || this.distanceFromNewest > 0 || hasNewWidth) return
    // In a short conversation, there is free space below, and nothing has moved.
    this.slideIn(Math.min(growth, list.offsetHeight - view.clientHeight, view.clientHeight))
    if (lastRow !== newestRow?.row) lastRow?.animate([{ opacity: 0 }, { opacity: 1 }], 200)
  }

  /**
   * Animates the list to its current position from this many pixels below. Replaces a running animation and starts from
   * its progress, because Chrome would run two additive animations on the main thread.
   */
  private slideIn(distance: number): void {
    if (distance <= 0) return
    const previous = this.slideAnimation
    const progress = previous?.animation.effect?.getComputedTiming().progress ?? 1
    const startOffset = distance + (previous?.distance ?? 0) * (1 - progress)
    previous?.animation.cancel()
    const easing = 'cubic-bezier(0.2, 0.8, 0.3, 1)'
    const keyframes = [{ transform: `translateY(${startOffset}px)` }, { transform: 'none' }]
    const animation = this.list.animate(keyframes, { duration: 240, easing })
    if (this.isTouching) animation.pause()
    this.slideAnimation = { distance: startOffset, animation }
  }

  /** Renders the chunks around this index immediately, so that the screen is full when the list gets there. */
  private renderAround(index: number): void {
    const nearChunks = this.chunks.allChunks.slice(Math.max(0, index - 1), index + 2)
    flushSync(() => this.chunkGroupObserver.renderNow(nearChunks.map(({ groupKey }) => groupKey)))
    flushSync(() => this.chunkObserver.renderNow(nearChunks.map(({ key }) => key)))
  }
}

function getCenterY(element: Element): number {
  const { top, bottom } = element.getBoundingClientRect()
  return (top + bottom) / 2
}

const waitForScrollEnd = (view: HTMLElement) =>
  new Promise<void>((resolve) => {
    view.addEventListener('scrollend', () => resolve(), { once: true })
    // No `scrollend` event fires if the list is already there.
    setTimeout(resolve, scrollEndTimeout)
  })
