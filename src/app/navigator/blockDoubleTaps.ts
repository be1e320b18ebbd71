import { nextPaint } from '../../ui/screen/nextPaint'

/** In milliseconds and pixels: what comes so soon and so near belongs to the tap before it. */
const [doubleTapWindowMs, doubleTapRadius] = [300, 24]

/**
 * Some people tap everything twice. The second tap would fall on what the first has opened, or on what lay beneath the
 * page that it has closed. A tap counts only on the page that the finger saw; on one and the same, all do.
 */
export function blockDoubleTaps(): void {
  let last = { time: -doubleTapWindowMs, x: 0, y: 0 }
  /** Where the first of several quick taps fell. */
  let firstPage: Element | null = null
  let touched: Element | null = null
  let isHeld = false

  const down = (event: PointerEvent) => {
    if (!event.isPrimary) return
    const { timeStamp: time, clientX: x, clientY: y } = event
    touched = pageContaining(event)
    const isNext =
      time - last.time < doubleTapWindowMs && Math.hypot(x - last.x, y - last.y) < doubleTapRadius
    if (!isNext) firstPage = touched
    isHeld = touched !== firstPage || isUnderLeavingPage(touched, x, y)
  }
  const tap = (event: MouseEvent) => {
    // Keys and screen readers click as well.
    if (event.detail === 0) return
    // One that is held has done nothing: whoever goes on tapping steadily closes a page every other time.
    if (event.type === 'click' && !isHeld) {
      // A busy phone answers late, and nobody sees what has changed before that is painted.
      const answered = { time: Number.POSITIVE_INFINITY, x: event.clientX, y: event.clientY }
      last = answered
      void nextPaint().then(() => {
        answered.time = performance.now()
      })
    }
    // Some pages close as soon as the finger is lifted; the browser makes its click of it afterwards.
    if (!isHeld && pageContaining(event) === touched) return
    event.preventDefault()
    event.stopPropagation()
  }
  document.addEventListener('pointerdown', down, true)
  // A field takes the focus before the click.
  document.addEventListener('mousedown', tap, true)
  document.addEventListener('click', tap, true)
}

/** Null for what floats above all pages. */
const pageContaining = ({ target }: Event) =>
  target instanceof Element ? target.closest('#phone > *') : null

/** What is on its way out lets taps through, though it still hides what they would fall on. */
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
