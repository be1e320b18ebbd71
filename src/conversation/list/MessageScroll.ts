import { reaction, runInAction } from 'mobx'
import { flushSync } from 'react-dom'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'
import type { GroupChatMessageController } from '../controller/GroupChatMessageController'
import type { MessageSections } from './MessageSections'
import { SectionWatch } from './SectionWatch'

/** So close to the newest end that the user means to be there; in pixels. */
const nearlyNewest = 24
/** How long nothing has to move until a list counts as lying still. */
const settlingTime = 300
/** On a busy phone that may be a single frame, after which much has yet to be drawn. */
const settlingFrames = 6
const longestSettling = 10_000
/** Until a keyboard that was open before the phone was turned is open again. */
const turningTime = 1500
/** The browser takes as long to find out what a finger has tapped that was just lifted. */
const tappingTime = 100
/** How many screens before the oldest message the next page is asked for. */
const ahead = 2
/** Between two movements of a list that was thrown, in milliseconds. */
const longestPause = 100
/** Safari's does from 27 on. */
const browserHoldsRows = () => CSS.supports('overflow-anchor', 'auto')

/**
 * Moves a conversation's messages. The list is laid out from its newest end, which is scroll offset 0; older ones lie at
 * negative offsets. With that the browser itself stays at the newest end when it is there, and elsewhere keeps to the
 * pixel what is being read, whatever comes, goes or grows around it. Where it doesn't, `holdLowest` does.
 */
export class MessageScroll {
  readonly sectionWatch = new SectionWatch(1.3)
  readonly chapterWatch = new SectionWatch(3.5)
  private view!: HTMLElement
  private list!: HTMLElement
  private newest: { row: Element; height: number } | undefined
  /** The lowest row in sight, and how much of it there is to be seen; missing at the newest end. */
  private lowest: { name: string; share: number; height: number } | undefined
  /** Where `holdLowest` has put the list, and when anything else last moved it. */
  private heldAt: number | undefined
  private movedAt = Number.NEGATIVE_INFINITY
  private width = 0
  /** Where the list begins on its page, as that is laid out: what unfolds or slides in is seen elsewhere for a moment. */
  private top = 0
  private holding = new AbortController()
  private turnedAt = Number.NEGATIVE_INFINITY
  /** Settled when the rows have their new heights. */
  private turn: Promise<void> | undefined
  private gliding: { distance: number; animation: Animation } | undefined
  /** Nothing may glide away under the finger. */
  private isTouched = false
  private lifted: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly controller: GroupChatMessageController,
    private readonly sections: MessageSections,
  ) {}

  /** Returns the way to stop. */
  attach(view: HTMLElement): () => void {
    this.view = view
    this.list = view.firstElementChild as HTMLElement
    const grown = new ResizeObserver(() => this.follow())
    grown.observe(this.list)
    grown.observe(view)
    const stopWatching = [this.sectionWatch.start(view), this.chapterWatch.start(view)]
    const stopFollowing = reaction(
      () => this.controller.messageList[0],
      (newest) => newest?.sendStatus === 'create' && this.toNewest(),
    )
    // A page that brings nothing new doesn't have the list grow. What it brings has its height after a frame: an app out of
    // sight has none, and would fetch all that was ever said. Measured between two frames, the list would jump.
    const stopLoading = reaction(
      () => this.controller.history.isLoadingHistory,
      (isLoading) => !isLoading && requestAnimationFrame(() => requestAnimationFrame(() => this.loadOlder())),
    )
    view.addEventListener('scroll', this.scrolled, { passive: true })
    view.addEventListener('scrollend', this.scrollEnded)
    view.addEventListener('pointerdown', this.touched)
    // What it lay on may be gone when it is lifted; it is cancelled when it begins to scroll.
    for (const end of ['pointerup', 'pointercancel']) addEventListener(end, this.letGo, true)
    return () => {
      grown.disconnect()
      for (const stop of stopWatching) stop()
      stopFollowing()
      stopLoading()
      view.removeEventListener('scroll', this.scrolled)
      view.removeEventListener('scrollend', this.scrollEnded)
      view.removeEventListener('pointerdown', this.touched)
      for (const end of ['pointerup', 'pointercancel']) removeEventListener(end, this.letGo, true)
    }
  }

  toNewest({ isAnimated = true } = {}): void {
    const { offset, view } = this
    this.holding.abort()
    if (offset === 0) return
    this.draw(this.sections.all.length - 1)
    view.scrollTop = 0
    if (isAnimated) this.glide(Math.min(offset, view.clientHeight))
  }

  /** Whoever begins to write wants to see the newest; but a turn of the phone has the keyboard go and come, too. */
  keyboardShown(): void {
    if (performance.now() - this.turnedAt > turningTime) this.toNewest({ isAnimated: false })
  }

  /** Resolves when the message stands in the middle of the screen. */
  async toMessage(message: GroupChatMessageModel): Promise<void> {
    const { view } = this
    this.draw(this.sections.all.findIndex(({ messages }) => messages.includes(message)))
    const row = this.rowOf(message)
    if (!row) return
    const distance = middle(row) - middle(view)
    const isNear = Math.abs(distance) < view.clientHeight
    view.scrollBy({ top: distance, behavior: isNear ? 'smooth' : 'instant' })
    if (isNear) await scrollEnd(view)
    void this.hold(() => {
      // What was far a moment ago may be left out once more before it is drawn for good.
      const part = this.rowOf(message) ?? this.sectionOf(message)
      return part && middle(part) - middle(view)
    })
  }

  /**
   * Keeps a part of the list in its place, until the user scrolls. The sections around it get their real heights only
   * now that they are near, and would move it once more.
   */
  private async hold(distance: () => number | null | undefined): Promise<void> {
    const { view } = this
    this.holding.abort()
    const touched = new AbortController()
    this.holding = touched
    for (const event of ['touchstart', 'wheel', 'keydown']) {
      view.addEventListener(event, () => touched.abort(), { passive: true, signal: touched.signal })
    }
    const start = performance.now()
    let moved = start
    let framesStill = 0
    while (view.isConnected) {
      const now = await new Promise(requestAnimationFrame)
      if (touched.signal.aborted || now - start > longestSettling) break
      if (framesStill >= settlingFrames && now - moved > settlingTime) break
      framesStill++
      const left = distance()
      if (typeof left !== 'number') break
      const before = view.scrollTop
      if (Math.abs(left) >= 1) view.scrollBy({ top: left, behavior: 'instant' })
      if (this.isDrawnAround() && view.scrollTop === before) continue
      moved = now
      framesStill = 0
    }
    touched.abort()
  }

  /** The phone was turned: all rows have other heights, and what was read would be somewhere else. */
  private turned(): void {
    const { lowest, view } = this
    if (!lowest || this.offset === 0) return
    const distance = () => {
      const row = view.querySelector(`[data-message="${lowest.name}"]`)
      if (!row) return undefined
      // For `holdLowest`, once the phone lies still.
      lowest.height = this.heightFrom(row)
      const { top, height } = row.getBoundingClientRect()
      return top + height * lowest.share - view.getBoundingClientRect().bottom
    }
    this.turnedAt = performance.now()
    view.scrollTop += distance() ?? 0
    const turn = this.hold(distance).then(() => {
      if (this.turn === turn) this.turn = undefined
    })
    this.turn = turn
  }

  private findLowest(): void {
    const end = this.view.getBoundingClientRect().bottom
    const rows = this.offset > 0 ? [...this.view.querySelectorAll<HTMLElement>('[data-message]')] : []
    const row = rows.findLast((row) => row.getBoundingClientRect().top < end)
    const { top = 0, height = 1 } = row?.getBoundingClientRect() ?? {}
    this.lowest = row && {
      name: row.dataset.message!,
      share: (end - top) / height,
      height: this.heightFrom(row),
    }
  }

  /** In the browser's place: what comes, goes or grows below leaves the lowest row in sight where it is. */
  private holdLowest(): void {
    const { lowest, view } = this
    const row = lowest && view.querySelector(`[data-message="${lowest.name}"]`)
    // To be put somewhere would stop a list that was thrown.
    if (!row || performance.now() - this.movedAt < longestPause) {
      this.findLowest()
      return
    }
    const { scrollTop } = view
    view.scrollTop -= this.heightFrom(row) - lowest.height
    this.heldAt = view.scrollTop
    // It goes by whole pixels: what is left comes with the next growth.
    lowest.height += scrollTop - this.heldAt
  }

  /** From the row's upper edge to the newest end. */
  private heightFrom(row: Element): number {
    return this.list.getBoundingClientRect().bottom - row.getBoundingClientRect().top
  }

  /** Returns the way back to what is on the screen now. */
  remember(): () => void {
    const { scrollTop } = this.view
    return () => {
      this.view.scrollTop = scrollTop
    }
  }

  /** Asks for the next page of history when the user comes near the oldest message, or when there is room for it. */
  loadOlder(): void {
    const { history } = this.controller
    const { scrollHeight, clientHeight } = this.view
    const left = scrollHeight - clientHeight - this.offset
    // Gone, or out of sight.
    if (clientHeight === 0) return
    if (!history.hasBegun || history.noMoreHistory || history.isLoadingHistory || left > ahead * clientHeight)
      return
    // The shown ones are few because the user wants no more.
    if (this.controller.isCompactMode) return
    void history.getHistoryMessage()
  }

  /** No section within a screen's height is still left out. */
  private isDrawnAround(): boolean {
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
    const section = this.sections.all.find(({ messages }) => messages.includes(message))
    const { key, chapter } = section ?? {}
    return (
      this.view.querySelector(`[data-section="${key}"]`) ??
      this.view.querySelector(`[data-chapter="${chapter}"]`)
    )
  }

  /** How far the newest message is away. Messages may come before there is a list to show them. */
  private get offset(): number {
    return this.view ? Math.max(0, -this.view.scrollTop) : 0
  }

  private readonly scrolled = () => {
    // Up to a pixel beyond the end, where heights are fractions: from there the browser wouldn't follow what arrives.
    if (this.view.scrollTop > 0) this.view.scrollTop = 0
    this.loadOlder()
    const isHeld = this.view.scrollTop === this.heldAt
    if (!isHeld) this.movedAt = performance.now()
    // Turned while it glides, it has its new width already, and `follow` has yet to hear of that.
    if (!isHeld && !this.turn && this.list.offsetWidth === this.width) this.findLowest()
    const isFar = this.offset > window.innerHeight
    if (isFar === this.controller.showScrollToBottom) return
    runInAction(() => {
      this.controller.showScrollToBottom = isFar
    })
  }

  private readonly scrollEnded = () => {
    if (this.offset > 0 && this.offset < nearlyNewest) this.view.scrollTo({ top: 0, behavior: 'smooth' })
  }

  private readonly touched = () => {
    clearTimeout(this.lifted)
    this.isTouched = true
    const { animation } = this.gliding ?? {}
    if (animation?.playState === 'running') animation.pause()
  }

  private readonly letGo = () => {
    clearTimeout(this.lifted)
    this.lifted = setTimeout(() => {
      this.isTouched = false
      const { animation } = this.gliding ?? {}
      if (animation?.playState === 'paused') animation.play()
    }, tappingTime)
  }

  /** At the newest end, what arrives or grows pushes the others up gently. */
  private follow(): void {
    const { newest, list, view } = this
    const growth = newest?.row.isConnected ? this.heightFrom(newest.row) - newest.height : 0
    const row = list.lastElementChild?.lastElementChild?.lastElementChild
    this.newest = row ? { row, height: this.heightFrom(row) } : undefined
    this.loadOlder()
    const { width, top } = this
    // It has neither while it is out of sight.
    this.width = list.offsetWidth || width
    this.top = view.parentElement!.offsetTop || top
    const sinking = this.top - top
    if (width !== this.width) this.turned()
    else if (this.offset > 0 && !this.turn && !browserHoldsRows()) this.holdLowest()
    // A call's banner has come or gone, say, and the browser has held what is read by the list's upper edge.
    else if (sinking !== 0 && this.offset > 0 && !this.turn) {
      view.scrollTop += sinking
      this.findLowest()
    }
    if (growth <= 0 || this.offset > 0 || width !== this.width) return
    // In a short conversation there is room below, and nothing moves.
    this.glide(Math.min(growth, list.offsetHeight - view.clientHeight, view.clientHeight))
    if (row !== newest?.row) row?.animate([{ opacity: 0 }, { opacity: 1 }], 200)
  }

  /**
   * Lets the list, already in its place, appear to come from so many pixels below it. It starts from where the last
   * such way has got to: Chrome would draw two that add up on the page's own thread, frame by frame.
   */
  private glide(distance: number): void {
    if (distance <= 0) return
    const last = this.gliding
    const progress = last?.animation.effect?.getComputedTiming().progress ?? 1
    const start = distance + (last?.distance ?? 0) * (1 - progress)
    last?.animation.cancel()
    const easing = 'cubic-bezier(0.2, 0.8, 0.3, 1)'
    const way = [{ transform: `translateY(${start}px)` }, { transform: 'none' }]
    const animation = this.list.animate(way, { duration: 240, easing })
    if (this.isTouched) animation.pause()
    this.gliding = { distance: start, animation }
  }

  /** So that the screen is full the moment it gets there. */
  private draw(index: number): void {
    const near = this.sections.all.slice(Math.max(0, index - 1), index + 2)
    flushSync(() => this.chapterWatch.draw(near.map(({ chapter }) => chapter)))
    flushSync(() => this.sectionWatch.draw(near.map(({ key }) => key)))
  }
}

function middle(element: Element): number {
  const { top, bottom } = element.getBoundingClientRect()
  return (top + bottom) / 2
}

const scrollEnd = (view: HTMLElement) =>
  new Promise<void>((resolve) => {
    view.addEventListener('scrollend', () => resolve(), { once: true })
    // Nothing moves when it is there already.
    setTimeout(resolve, 500)
  })
