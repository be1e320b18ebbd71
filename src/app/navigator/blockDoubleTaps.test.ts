// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { blockDoubleTaps } from './blockDoubleTaps'

test('a tap counts on the page that the finger saw, not on what another has just opened or uncovered there', async () => {
  // The chat comes after home, so it counts as lying above it. The toast is outside `#phone` and
  // belongs to no page.
  document.body.innerHTML =
    '<div id="phone"><div id="home"></div><div id="chat"></div></div><div id="toast"></div>'
  const [home, chat, toast] = ['home', 'chat', 'toast'].map((id) => document.getElementById(id)!) as [
    HTMLElement,
    HTMLElement,
    HTMLElement,
  ]
  blockDoubleTaps()
  let count = 0
  // Listens in the bubbling phase: a click that is stopped while capturing never gets here.
  document.addEventListener('click', () => count++)
  vi.useFakeTimers()
  const send = (type: string, on: Element, clientX: number) => {
    const event = new PointerEvent(type, { bubbles: true, isPrimary: true, detail: 1, clientX })
    // `timeStamp` is read-only, so the instance gets its own, from the same clock that stamps the
    // painted answer.
    Object.defineProperty(event, 'timeStamp', { value: performance.now() })
    on.dispatchEvent(event)
  }
  /** Whether it counts. */
  const tap = async (wait: number, on: Element, { x = 50, lifted = on } = {}) => {
    // Dispatching is synchronous, so the count has already changed when the two are compared. The
    // gap from one click to the next finger down is `wait`, and the click follows 60 ms later.
    const before = count
    await vi.advanceTimersByTimeAsync(wait)
    send('pointerdown', on, x)
    await vi.advanceTimersByTimeAsync(60)
    send('click', lifted, x)
    return count > before
  }
  // Delays one frame by 250 ms. The window starts at the paint, so a finger 400 ms after the click
  // is at most 150 ms after the answer, and is held.
  const onBusyPhone = () =>
    vi.spyOn(window, 'requestAnimationFrame').mockImplementationOnce((draw) => Number(setTimeout(draw, 250)))
  // Each case starts after 1000 ms, outside the window of the one before. In `steadilyBack`, the
  // held second tap doesn't restart the window: the third comes 200 + 60 + 200 = 460 ms after the
  // first click and counts.
  const cases = {
    quickOnOnePage: [await tap(1000, chat), await tap(100, chat), await tap(100, chat)],
    twiceOnWhatCloses: [await tap(1000, chat), await tap(100, home), await tap(100, home)],
    steadilyBack: [await tap(1000, chat), await tap(200, home), await tap(200, home)],
    twiceOnWhatOpens: [await tap(1000, home), await tap(100, chat)],
    twiceOnWhatFloats: [await tap(1000, toast), await tap(100, home)],
    lookedBetween: [await tap(1000, chat), await tap(400, home)],
    elsewhere: [await tap(1000, chat), await tap(100, home, { x: 90 })],
    beforeItShows: [onBusyPhone() && (await tap(1000, chat)), await tap(400, home)],
    closedWhenLifted: [await tap(1000, chat, { lifted: home })],
  }
  expect(cases).toEqual({
    quickOnOnePage: [true, true, true],
    twiceOnWhatCloses: [true, false, false],
    steadilyBack: [true, false, true],
    twiceOnWhatOpens: [true, false],
    twiceOnWhatFloats: [true, false],
    lookedBetween: [true, true],
    elsewhere: [true, true],
    beforeItShows: [true, false],
    closedWhenLifted: [false],
  })

  chat.dataset.leaving = 'true'
  // jsdom has no layout, so the rectangle is made up: it spans x from 200 to 600, which includes
  // 300 but not 100.
  chat.getBoundingClientRect = () => new DOMRect(200, 0, 400, 800)
  expect([await tap(1000, home, { x: 300 }), await tap(1000, home, { x: 100 })]).toEqual([false, true])
})
