import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FileUtils } from '../../media/download/FileUtils'
import { DownloadLogic } from './DownloadLogic'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function logic(requestFileUrl: () => Promise<string>) {
  const onFailed = vi.fn()
  const download = { conversationId: '7', title: 'Tides', requestFileUrl, onFailed, onDownloaded: () => {} }
  return { onFailed, logic: new DownloadLogic(download) }
}
const after = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time))

test('the bar climbs while the document is made and follows the download at the end', async () => {
  vi.spyOn(FileUtils.prototype, 'downloadFile').mockImplementation(async ({ onProgress }) => {
    onProgress?.(0.5)
    await after(1000)
    return 'local:tides.pdf'
  })
  const { logic: download } = logic(() => after(20_000).then(() => 'https://files/tides.pdf'))
  const path = download.run()
  await vi.advanceTimersByTimeAsync(10_000)
  expect([download.progress, download.seconds]).toEqual([0.15, 10])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(download.progress).toBeCloseTo(0.95)
  await vi.advanceTimersByTimeAsync(1100)
  expect(download.progress).toBe(1)
  expect(await path).toBe('local:tides.pdf')
  download.close()
})

test.each([
  ['no address', async () => ''],
  ['a failing export', () => Promise.reject(new Error('busy'))],
  ['a failing download', async () => 'https://files/tides.pdf'],
])('%s is reported', async (_, provideAddress) => {
  vi.spyOn(FileUtils.prototype, 'downloadFile').mockResolvedValue(undefined)
  const { logic: download, onFailed } = logic(provideAddress)
  expect(await download.run()).toBeUndefined()
  expect(onFailed).toHaveBeenCalledOnce()
  download.close()
})

test('once the dialog is closed, nothing is reported or handed over', async () => {
  vi.spyOn(FileUtils.prototype, 'downloadFile').mockResolvedValue('local:tides.pdf')
  const { logic: download, onFailed } = logic(() => after(1000).then(() => ''))
  const path = download.run()
  download.close()
  await vi.advanceTimersByTimeAsync(2000)
  expect(await path).toBeUndefined()
  expect(onFailed).not.toHaveBeenCalled()
  expect(vi.getTimerCount()).toBe(0)
})
