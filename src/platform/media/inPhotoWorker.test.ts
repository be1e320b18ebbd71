/*
 * Checks with fake timers and a fake `Worker` that a photo is sent again to a new worker if the
 * first one stays silent.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { inPhotoWorker } from './inPhotoWorker'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a worker that never starts is replaced, and the photos behind the first one come, too', async () => {
  vi.useFakeTimers()
  let workers = 0
  class FakeWorker {
    onmessage = (_: { data: Blob }) => {}
    private readonly isStarted = ++workers > 1
    postMessage({ photo }: { photo: Blob }): void {
      if (this.isStarted) queueMicrotask(() => this.onmessage({ data: photo }))
    }
    terminate(): void {}
  }
  vi.stubGlobal('Worker', FakeWorker)
  const photos = [new Blob(['a']), new Blob(['b'])]
  const results = Promise.all(photos.map((photo) => inPhotoWorker('upright', photo)))
  // Just long enough for the start timeout: the first worker is dropped, then the second one
  // answers for both photos.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await results).toEqual(photos)
  expect(workers).toBe(2)
})
