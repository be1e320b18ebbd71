/*
 * Checks the order and timing of the image search with fake timers and a fake `preload` whose
 * outcome is encoded in the URL: "slow" takes 20 seconds, and "gone" yields false. `search`
 * returns the pending promise, so that a test can advance the clock before awaiting it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findFirstLoadableImage } from './findFirstLoadableImage'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const resolveAfter = (time: number, isImage: boolean) =>
  new Promise<boolean>((resolve) => setTimeout(resolve, time, isImage))

function search(urls: string[]) {
  const requestedUrls: string[] = []
  const preload = (url: string) => {
    requestedUrls.push(url)
    return resolveAfter(url.includes('slow') ? 20_000 : 0, !url.includes('gone'))
  }
  const onLate = vi.fn()
  return {
    requestedUrls,
    onLate,
    found: findFirstLoadableImage(urls, new AbortController().signal, onLate, preload),
  }
}

test('returns the first image that loads within three seconds', async () => {
  const urls = [
    '',
    'file:///etc/good',
    'https://a/gone',
    'https://a/slow',
    'https://a/good',
    'https://a/good2',
  ]
  const { requestedUrls, onLate, found } = search(urls)
  // "gone" fails at once, "slow" uses up its 3000 ms, and "good" then loads immediately.
  await vi.advanceTimersByTimeAsync(3001)
  expect(await found).toBe('https://a/good')
  // Indexes 2 to 4: the first two URLs aren't HTTP, and the search ends before "good2".
  expect(requestedUrls).toEqual(urls.slice(2, 5))
  expect(onLate).not.toHaveBeenCalled()
})

test('returns an image that loads late if none loads in time', async () => {
  const { onLate, found } = search(['https://a/slow-gone', 'https://a/slow'])
  await vi.advanceTimersByTimeAsync(6000)
  expect(onLate).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await found).toBe('https://a/slow')
})
