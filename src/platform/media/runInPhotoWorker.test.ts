/*
 * Uses fake timers and a fake worker to check that a stalled start is retried and that a working
 * worker is reused.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { runInPhotoWorker } from './runInPhotoWorker'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('replaces a worker that never starts, but lets a running one take a minute per photo', async () => {
  vi.useFakeTimers()
  let workerCount = 0
  class FakeWorker {
    onmessage = (_: { data: Blob | 'begun' }) => {}
    /**
     * Only the first worker stays silent.
     */
    private readonly isStarted = ++workerCount > 1
    postMessage({ photo }: { photo: Blob }): void {
      if (!this.isStarted) return
      queueMicrotask(() => this.onmessage({ data: 'begun' }))
      setTimeout(() => this.onmessage({ data: photo }), 60_000)
    }
    terminate(): void {}
  }
  vi.stubGlobal('Worker', FakeWorker)
  const photos = [new Blob(['a']), new Blob(['b'])]
  const results = Promise.all(photos.map((photo) => runInPhotoWorker('upright', photo)))
  // It takes 20 s to give up the silent worker, then 60 s for each photo, one after the other: 140
  // s.
  await vi.advanceTimersByTimeAsync(140_000)
  expect(await results).toEqual(photos)
  expect(workerCount).toBe(2)
})
