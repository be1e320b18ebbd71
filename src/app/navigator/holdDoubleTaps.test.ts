// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { holdDoubleTaps } from './holdDoubleTaps'

test('a tap counts on the page that the finger saw, not on what another has just opened or uncovered there', () => {
  document.body.innerHTML =
    '<div id="phone"><div id="home"></div><div id="chat"></div></div><div id="toast"></div>'
  const [home, chat, toast] = ['home', 'chat', 'toast'].map((id) => document.getElementById(id)!) as [
    HTMLElement,
    HTMLElement,
    HTMLElement,
  ]
  holdDoubleTaps()
  let count = 0
  // Runs in the bubbling phase, after capturing listeners on the document, so it counts only the
  // clicks that they let through.
  document.addEventListener('click', () => count++)
  // The clock moves only when `tap` advances it, which makes the gaps exact without any real
  // waiting.
  let now = 0
  vi.spyOn(performance, 'now').mockImplementation(() => now)
  const send = (type: string, on: Element, clientX: number) => {
    const event = new PointerEvent(type, { bubbles: true, isPrimary: true, detail: 1, clientX })
    // `timeStamp` is read-only and would come from the real clock, so the instance gets its own.
    Object.defineProperty(event, 'timeStamp', { value: now })
    on.dispatchEvent(event)
  }
  /** Whether it counts. */
  const tap = (wait: number, on: Element, { x = 50, lifted = on } = {}) => {
    // The finger goes down after `wait` and the click follows 60 ms later, so two clicks are
    // `wait` + 60 ms apart: 160 for a wait of 100, and 380 for 320.
    const before = count
    now += wait
    send('pointerdown', on, x)
    now += 60
    send('click', lifted, x)
    return count > before
  }
  // The 1000 ms at the start of each case separate it from the one before. `elsewhere` moves the
  // finger from x 50 to 90, which is 40 pixels.
  const cases = {
    quickOnOnePage: [tap(1000, chat), tap(100, chat), tap(100, chat)],
    twiceOnWhatCloses: [tap(1000, chat), tap(100, home), tap(100, home)],
    twiceOnWhatOpens: [tap(1000, home), tap(100, chat)],
    twiceOnWhatFloats: [tap(1000, toast), tap(100, home)],
    lookedBetween: [tap(1000, chat), tap(320, home)],
    elsewhere: [tap(1000, chat), tap(100, home, { x: 90 })],
    closedWhenLifted: [tap(1000, chat, { lifted: home })],
  }
  expect(cases).toEqual({
    quickOnOnePage: [true, true, true],
    twiceOnWhatCloses: [true, false, false],
    twiceOnWhatOpens: [true, false],
    twiceOnWhatFloats: [true, false],
    lookedBetween: [true, true],
    elsewhere: [true, true],
    closedWhenLifted: [false],
  })

  chat.dataset.leaving = 'true'
  // jsdom computes no layout, so this supplies a box from x 200 to 600. Of the two taps below, 300
  // lies within it and 100 beside it.
  chat.getBoundingClientRect = () => new DOMRect(200, 0, 400, 800)
  expect([tap(1000, home, { x: 300 }), tap(1000, home, { x: 100 })]).toEqual([false, true])
})
