import { expect, test, vi } from 'vitest'
import { findValidImage } from './findValidImage'

test('takes the first picture that loads within three seconds', async () => {
  vi.useFakeTimers()
  const asked: string[] = []
  const preload = (url: string) => {
    asked.push(url)
    return url.includes('slow') ? new Promise<boolean>(() => {}) : Promise.resolve(url.includes('good'))
  }
  const urls = [
    '',
    'file:///etc/good',
    'https://a/gone',
    'https://a/slow',
    'https://a/good',
    'https://a/good2',
  ]
  const found = findValidImage(urls, new AbortController().signal, preload)
  await vi.advanceTimersByTimeAsync(3000)
  expect(await found).toBe('https://a/good')
  expect(asked).toEqual(urls.slice(2, 5))
  vi.useRealTimers()
})
