import { beforeEach, expect, test, vi } from 'vitest'
import { ChatFloatingButtonWidget } from './ChatFloatingButtonWidget'

beforeEach(() => void vi.useFakeTimers())

test.each([
  ['stays while it is moved', [['init'], ['moveStart']], 0],
  ['stays where it was put down', [['moveFinish', 120]], 0],
  [
    'shrinks once at the edge',
    [
      ['moveFinish', 0],
      ['moveFinish', 0],
    ],
    1,
  ],
  ['shrinks once after it came up', [['init'], ['init']], 1],
] as [string, [string, number?][], number][])('%s', async (_, messages, count) => {
  let tell: (message: { type: string; x?: number }) => void = () => {}
  const resize = vi.fn(async () => {})
  new ChatFloatingButtonWidget({
    resize,
    onMessage: (listener) => {
      tell = listener
      return () => {}
    },
  })
  for (const [type, x] of messages) {
    tell({ type, x })
    await vi.advanceTimersByTimeAsync(1000)
  }
  await vi.advanceTimersByTimeAsync(5000)
  expect(resize).toHaveBeenCalledTimes(count)
})
