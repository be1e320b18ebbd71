// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { ignoreDoubleTapsAcrossPages } from './ignoreDoubleTapsAcrossPages'

test('ignores taps that hit another page than the user has seen', async () => {
  document.body.innerHTML =
    '<div id="phone"><div id="home"></div><div id="chat"></div></div><div id="toast"></div>'
  const [home, chat, toast] = ['home', 'chat', 'toast'].map((id) => document.getElementById(id)!) as [
    HTMLElement,
    HTMLElement,
    HTMLElement,
  ]
  ignoreDoubleTapsAcrossPages()
  let count = 0
  // Blocked clicks are stopped in the capture phase, so they never reach this bubbling listener.
  document.addEventListener('click', () => count++)
  vi.useFakeTimers()
  const send = (type: string, target: Element, clientX: number) => {
    // Pointerdowns that aren't primary are skipped, and clicks with detail 0 always pass, so both
    // fields must be set.
    const event = new PointerEvent(type, { bubbles: true, isPrimary: true, detail: 1, clientX })
    // The handler compares this stamp with performance.now(), so both need the same clock.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() })
    target.dispatchEvent(event)
  }
  /** Returns whether the click got through. */
  const tap = async (pause: number, target: Element, { x = 50, clickTarget = target } = {}) => {
    const before = count
    await vi.advanceTimersByTimeAsync(pause)
    send('pointerdown', target, x)
    await vi.advanceTimersByTimeAsync(60)
    send('click', clickTarget, x)
    return count > before
  }
  // The time window opens only after the frame, here 250 ms late, so a tap 400 ms after the click
  // still falls within its 300 ms.
  const delayNextFrame = () =>
    vi.spyOn(window, 'requestAnimationFrame').mockImplementationOnce((draw) => Number(setTimeout(draw, 250)))
  // The entries share state, so each starts with a 1000 ms pause to leave the previous window. In
  // doubleTapThatCloses the repeats come 100 and 260 ms after the counted click, in
  // steadyTapsOnBack 200 and 460 ms, so only the last one passes.
  const results = {
    quickTapsOnSamePage: [await tap(1000, chat), await tap(100, chat), await tap(100, chat)],
    doubleTapThatCloses: [await tap(1000, chat), await tap(100, home), await tap(100, home)],
    steadyTapsOnBack: [await tap(1000, chat), await tap(200, home), await tap(200, home)],
    doubleTapThatOpens: [await tap(1000, home), await tap(100, chat)],
    doubleTapOnToast: [await tap(1000, toast), await tap(100, home)],
    tapAfterPause: [await tap(1000, chat), await tap(400, home)],
    tapInOtherPlace: [await tap(1000, chat), await tap(100, home, { x: 90 })],
    tapBeforePaint: [delayNextFrame() && (await tap(1000, chat)), await tap(400, home)],
    closedOnPointerup: [await tap(1000, chat, { clickTarget: home })],
  }
  expect(results).toEqual({
    quickTapsOnSamePage: [true, true, true],
    doubleTapThatCloses: [true, false, false],
    steadyTapsOnBack: [true, false, true],
    doubleTapThatOpens: [true, false],
    doubleTapOnToast: [true, false],
    tapAfterPause: [true, true],
    tapInOtherPlace: [true, true],
    tapBeforePaint: [true, false],
    closedOnPointerup: [false],
  })

  chat.dataset.leaving = 'true'
  // jsdom does no layout, so the box is set by hand: x from 200 up to 600 covers 300 but not 100.
  chat.getBoundingClientRect = () => new DOMRect(200, 0, 400, 800)
  expect([await tap(1000, home, { x: 300 }), await tap(1000, home, { x: 100 })]).toEqual([false, true])
})
