/*
 * Follows `DownloadLogic.run` through success, failure and cancellation on a fake clock. `run` is
 * started without awaiting it, then the time is advanced by hand, which fires both the logic's
 * ticks and the delays of the faked steps. `FileUtils.downloadFile` is replaced, so nothing is
 * really downloaded.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FileUtils } from '../../media/download/FileUtils'
import { DownloadLogic } from './DownloadLogic'

// Must come before `run`, whose interval would otherwise tick in real time.
beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function createLogic(requestFileUrl: () => Promise<string>) {
  const onFailed = vi.fn()
  const download = { conversationId: '7', title: 'Tides', requestFileUrl, onFailed, onDownloaded: () => {} }
  return { onFailed, logic: new DownloadLogic(download) }
}
/**
 * Uses the faked `setTimeout`, so it ends only when a test advances the time.
 */
const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

test('estimates the progress while the document is created, then shows that of the download', async () => {
  // The logic creates its own `FileUtils`, so the method is replaced on the prototype. This
  // download reports half of the file at once and ends a second later.
  vi.spyOn(FileUtils.prototype, 'downloadFile').mockImplementation(async ({ onProgress }) => {
    onProgress?.(0.5)
    await wait(1000)
    return 'local:tides.pdf'
  })
  const { logic } = createLogic(() => wait(20_000).then(() => 'https://files/tides.pdf'))
  const path = logic.run()
  await vi.advanceTimersByTimeAsync(10_000)
  // Ten ticks of 0.015 each; the document is still being created, so this is the estimate.
  expect([logic.progress, logic.seconds]).toEqual([0.15, 10])
  await vi.advanceTimersByTimeAsync(10_000)
  // After 20 seconds the URL is there and the download has reported 0.5, which gives 0.9 + 0.5 /
  // 10. The ticks no longer change the progress from 0.9 on.
  expect(logic.progress).toBeCloseTo(0.95)
  // One second for the rest of the download and 100 ms for which the full bar stays visible.
  await vi.advanceTimersByTimeAsync(1100)
  expect(logic.progress).toBe(1)
  expect(await path).toBe('local:tides.pdf')
  // `run` leaves its interval going; only `close` stops it.
  logic.close()
})

test.each([
  ['a missing URL', async () => ''],
  ['a failed export', () => Promise.reject(new Error('busy'))],
  ['a failed download', async () => 'https://files/tides.pdf'],
])('reports %s', async (_, requestFileUrl) => {
  // Matters for the last row only. In the first two there is no URL, as a rejection is turned into
  // an empty one, and the download is never started.
  vi.spyOn(FileUtils.prototype, 'downloadFile').mockResolvedValue(undefined)
  const { logic, onFailed } = createLogic(requestFileUrl)
  expect(await logic.run()).toBeUndefined()
  expect(onFailed).toHaveBeenCalledOnce()
  logic.close()
})

test('returns no file and reports no error once the dialog is closed', async () => {
  vi.spyOn(FileUtils.prototype, 'downloadFile').mockResolvedValue('local:tides.pdf')
  // The empty URL would count as a failure if the dialog were still open, so the test shows that
  // closing takes precedence.
  const { logic, onFailed } = createLogic(() => wait(1000).then(() => ''))
  const path = logic.run()
  logic.close()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await path).toBeUndefined()
  expect(onFailed).not.toHaveBeenCalled()
  // `close` has cleared the interval, and the one-second wait is over.
  expect(vi.getTimerCount()).toBe(0)
})
