/*
 * Runs the search against a fake `preload` that records each request and answers by what the URL
 * contains, on a clock that the tests move by hand. Awaiting `found` before moving the clock would
 * hang, because the timers wouldn't fire.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findValidImage } from './findValidImage'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * `setTimeout` passes its third argument on to `resolve`, so the promise yields `isPicture`.
 */
const after = (time: number, isPicture: boolean) =>
  new Promise<boolean>((resolve) => setTimeout(resolve, time, isPicture))

function search(urls: string[]) {
  const asked: string[] = []
  const preload = (url: string) => {
    asked.push(url)
    return after(url.includes('slow') ? 20_000 : 0, !url.includes('gone'))
  }
  const onLate = vi.fn()
  return { asked, onLate, found: findValidImage(urls, new AbortController().signal, onLate, preload) }
}

test('takes the first picture that loads within three seconds', async () => {
  const urls = [
    '',
    'file:///etc/good',
    'https://a/gone',
    'https://a/slow',
    'https://a/good',
    'https://a/good2',
  ]
  const { asked, onLate, found } = search(urls)
  await vi.advanceTimersByTimeAsync(3001)
  expect(await found).toBe('https://a/good')
  expect(asked).toEqual(urls.slice(2, 5))
  expect(onLate).not.toHaveBeenCalled()
})

test('takes one that comes late when none was in time', async () => {
  const { onLate, found } = search(['https://a/slow-gone', 'https://a/slow'])
  // Both have timed out by now, at 3000 ms each. "slow-gone" yields false at 20 s, and "slow",
  // which was requested at 3 s, wins at 23 s.
  await vi.advanceTimersByTimeAsync(6000)
  expect(onLate).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await found).toBe('https://a/slow')
})
