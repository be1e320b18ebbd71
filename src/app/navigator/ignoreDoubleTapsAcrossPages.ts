import { nextPaint } from '../../ui/screen/nextPaint'

/** A tap within this time (ms) and distance (px) of the previous one belongs to the same double tap. */
const [doubleTapWindowMs, doubleTapRadius] = [300, 24]

/**
 * Some users double-tap everything. If the first tap opens or closes a page, the second one would hit whatever appears
 * there, so it's ignored. Quick taps on the same page all count.
 */
export function ignoreDoubleTapsAcrossPages(): void {
  let lastTap = { time: -doubleTapWindowMs, x: 0, y: 0 }
  /** The page hit by the first of several quick taps. */
  let firstPage: Element | null = null
  let touchedPage: Element | null = null
  let isBlocked = false

  const handlePointerDown = (event: PointerEvent) => {
    if (!event.isPrimary) return
    const { timeStamp: time, clientX: x, clientY: y } = event
    touchedPage = pageContaining(event)
    const isQuickRepeat =
      time - lastTap.time < doubleTapWindowMs && Math.hypot(x - lastTap.x, y - lastTap.y) < doubleTapRadius
    if (!isQuickRepeat) firstPage = touchedPage
    const hasPageChanged = touchedPage !== firstPage
    isBlocked = hasPageChanged || isUnderLeavingPage(touchedPage, x, y)
  }
  const handleClick = (event: MouseEvent) => {
    // Clicks by keyboards and screen readers have no `detail`. Let them through.
    if (event.detail === 0) return
    // Blocked taps don't restart the time window, so every other tap still works if the user keeps tapping "back".
    if (event.type === 'click' && !isBlocked) {
      // The time window starts when the change has been painted, which takes longer on a busy phone.
      const newTap = { time: Number.POSITIVE_INFINITY, x: event.clientX, y: event.clientY }
      lastTap = newTap
      void nextPaint().then(() => {
        newTap.time = performance.now()
      })
    }
    // Some pages close on `pointerup`. The `click` that follows then hits the page below.
    if (!isBlocked && pageContaining(event) === touchedPage) return
    event.preventDefault()
    event.stopPropagation()
  }
  document.addEventListener('pointerdown', handlePointerDown, true)
  // Fields get the focus on `mousedown`, before the click.
  document.addEventListener('mousedown', handleClick, true)
  document.addEventListener('click', handleClick, true)
}

/** Null for overlays above all pages, such as toasts. */
const pageContaining = ({ target }: Event) =>
  target instanceof Element ? target.closest('#phone > *') : null

/** Closing pages have `pointer-events: none`, so taps on them hit the page below, which the user can't see yet. */
function isUnderLeavingPage(page: Element | null, x: number, y: number): boolean {
  for (let above = page?.nextElementSibling; above; above = above.nextElementSibling) {
    if (!above.matches('[data-leaving]')) continue
    const { left, right, top, bottom } = (
      above.querySelector('[role="dialog"]') ?? above
    ).getBoundingClientRect()
    if (x >= left && x < right && y >= top && y < bottom) return true
  }
  return false
}
