import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fileCache } from '../../platform/files/FileCache'
import type { LoopingVideoPlayer } from '../../platform/media/LoopingVideoPlayer'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'

let media: MultimodalVideoLogic
let backgrounds: string[]
/**
 * In order of creation, which is the index for `dispatchVideoEvent`. Images create no player, so
 * after 'a.webp' the video 'b.mp4' has index 0.
 */
let videos: (LoopingVideoPlayer & { element: EventTarget })[]

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(fileCache, 'preload').mockResolvedValue(true)
  backgrounds = []
  videos = []
  media = new MultimodalVideoLogic(
    { onBackgroundImage: (url) => backgrounds.push(url), onVideoChange: () => {} },
    () => {
      // A real `EventTarget`, so the listeners added by `loadVideo` do run. `error` has to be
      // null, or `playVideo` would skip the item immediately.
      const video = {
        element: Object.assign(new EventTarget(), { error: null }),
        // Resolves without a 'playing' event, so the stall timer keeps running until a test
        // dispatches one.
        play: async () => {},
        pause: () => {},
        dispose: vi.fn(),
      }
      videos.push(video as never)
      return video as never
    },
  )
})
afterEach(() => vi.useRealTimers())

const getCurrentUrl = () => media.current?.url
const dispatchVideoEvent = (index: number, event: string) =>
  videos[index]!.element.dispatchEvent(new Event(event))

test('shows queued media one after another, and keeps an image as the background', async () => {
  media.enqueue(['a.webp'])
  media.enqueue(['b.mp4', 'c.mp4'])
  // At 2000 ms the background switch (1800) has happened, but the end of the image (3500) hasn't.
  // The next 2000 ms pass that too.
  await vi.advanceTimersByTimeAsync(2000)
  expect([getCurrentUrl(), backgrounds]).toEqual(['a.webp', ['a.webp']])
  await vi.advanceTimersByTimeAsync(2000)
  expect(getCurrentUrl()).toBe('b.mp4')
  dispatchVideoEvent(0, 'ended')
  expect(getCurrentUrl()).toBe('c.mp4')
  dispatchVideoEvent(1, 'ended')
  expect(getCurrentUrl()).toBeUndefined()
  media.enqueue(['d.mp4'])
  expect(getCurrentUrl()).toBe('d.mp4')
})

test('keeps an image as the background even if it is closed early', () => {
  media.enqueue(['a.webp', 'b.webp'])
  // Comes before any image timer, so `close` itself hands over 'a.webp'. The queued 'b.webp' was
  // never shown and is dropped.
  media.close()
  expect([getCurrentUrl(), backgrounds]).toEqual([undefined, ['a.webp']])
})

test('skips videos that fail or stall', async () => {
  media.enqueue(['broken.mp4', 'stalled.mp4', 'good.mp4'])
  dispatchVideoEvent(0, 'error')
  // A late event from the video that was already skipped must not skip 'stalled.mp4' as well.
  dispatchVideoEvent(0, 'ended')
  expect(getCurrentUrl()).toBe('stalled.mp4')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(getCurrentUrl()).toBe('good.mp4')
  // Clears the stall timer; otherwise the following minute would end this video after 10 seconds.
  dispatchVideoEvent(2, 'playing')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(getCurrentUrl()).toBe('good.mp4')
  media.close()
  expect(getCurrentUrl()).toBeUndefined()
  // Players are disposed of 1500 ms after they are closed, once the fade-out is over.
  await vi.advanceTimersByTimeAsync(2000)
  for (const { dispose } of videos) expect(dispose).toHaveBeenCalled()
})

test('keeps the current image or video while paused, and continues afterwards', async () => {
  media.enqueue(['a.mp4'])
  media.setPaused(true)
  media.enqueue(['b.webp', 'c.mp4'])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(getCurrentUrl()).toBe('a.mp4')
  media.setPaused(false)
  dispatchVideoEvent(0, 'ended')
  expect(getCurrentUrl()).toBe('b.webp')
  // Pausing discards the image's progress. After resuming, its 3500 ms start again, so 4000 ms are
  // enough to reach 'c.mp4'.
  media.setPaused(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(getCurrentUrl()).toBe('b.webp')
  media.setPaused(false)
  await vi.advanceTimersByTimeAsync(4000)
  expect(getCurrentUrl()).toBe('c.mp4')
})
