import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fileCache } from '../../platform/files/FileCache'
import type { VideoPlayerController } from '../../platform/media/VideoPlayerController'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'

let media: MultimodalVideoLogic
let backgrounds: string[]
let films: (VideoPlayerController & { element: EventTarget })[]

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(fileCache, 'preload').mockResolvedValue(true)
  backgrounds = []
  films = []
  media = new MultimodalVideoLogic({ onPicture: (url) => backgrounds.push(url), onFilm: () => {} }, () => {
    const film = {
      element: Object.assign(new EventTarget(), { error: null }),
      play: async () => {},
      pause: () => {},
      dispose: vi.fn(),
    }
    films.push(film as never)
    return film as never
  })
})
afterEach(() => vi.useRealTimers())

const shown = () => media.current?.url
const tell = (index: number, event: string) => films[index]!.element.dispatchEvent(new Event(event))

test('shows one after another, and a picture stays behind the story', async () => {
  media.show(['a.webp'])
  media.show(['b.mp4', 'c.mp4'])
  await vi.advanceTimersByTimeAsync(2000)
  expect([shown(), backgrounds]).toEqual(['a.webp', ['a.webp']])
  await vi.advanceTimersByTimeAsync(2000)
  expect(shown()).toBe('b.mp4')
  tell(0, 'ended')
  expect(shown()).toBe('c.mp4')
  tell(1, 'ended')
  expect(shown()).toBeUndefined()
  media.show(['d.mp4'])
  expect(shown()).toBe('d.mp4')
})

test('a picture that is put away early stays behind the story, too', () => {
  media.show(['a.webp', 'b.webp'])
  media.close()
  expect([shown(), backgrounds]).toEqual([undefined, ['a.webp']])
})

test('no film holds up the story', async () => {
  media.show(['broken.mp4', 'stalled.mp4', 'good.mp4'])
  tell(0, 'error')
  tell(0, 'ended')
  expect(shown()).toBe('stalled.mp4')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(shown()).toBe('good.mp4')
  tell(2, 'playing')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown()).toBe('good.mp4')
  media.close()
  expect(shown()).toBeUndefined()
  await vi.advanceTimersByTimeAsync(2000)
  for (const { dispose } of films) expect(dispose).toHaveBeenCalled()
})

test('what nobody can see waits, however long the phone is put away', async () => {
  media.show(['a.mp4'])
  media.hold(true)
  media.show(['b.webp', 'c.mp4'])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown()).toBe('a.mp4')
  media.hold(false)
  tell(0, 'ended')
  expect(shown()).toBe('b.webp')
  media.hold(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(shown()).toBe('b.webp')
  media.hold(false)
  await vi.advanceTimersByTimeAsync(4000)
  expect(shown()).toBe('c.mp4')
})
