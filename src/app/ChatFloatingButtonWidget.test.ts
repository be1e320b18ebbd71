/*
 * Feeds messages to the widget through a fake overlay window and counts how often it resizes the
 * window, with fake timers in place of real waiting.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ChatFloatingButtonWidget } from './ChatFloatingButtonWidget'

beforeEach(() => void vi.useFakeTimers())

test.each([
  ['keeps its size while it is dragged', [['init'], ['moveStart']], 0],
  ['keeps its size when dropped away from the edge', [['moveFinish', 120]], 0],
  [
    'collapses once at the edge',
    [
      ['moveFinish', 0],
      ['moveFinish', 0],
    ],
    1,
  ],
  ['collapses once after it appears', [['init'], ['init']], 1],
] as [string, [string, number?][], number][])('%s', async (_, messages, resizeCount) => {
  let sendMessage: (message: { type: string; x?: number }) => void = () => {}
  const resize = vi.fn(async () => {})
  new ChatFloatingButtonWidget({
    resize,
    onMessage: (listener) => {
      sendMessage = listener
      return () => {}
    },
  })
  for (const [type, x] of messages) {
    sendMessage({ type, x })
    // One second is less than the collapse delay of three, so a second message arrives while the
    // first one's timer is still pending.
    await vi.advanceTimersByTimeAsync(1000)
  }
  // Long enough for a timer started by the last message to fire.
  await vi.advanceTimersByTimeAsync(5000)
  expect(resize).toHaveBeenCalledTimes(resizeCount)
})
