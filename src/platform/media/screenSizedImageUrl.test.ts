/*
 * Changes the cached URL between two calls for the same path, which must not return the old
 * result.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fileCache } from '../files/FileCache'
import { screenSizedImageUrl } from './screenSizedImageUrl'

afterEach(() => vi.unstubAllGlobals())

test('returns the new URL after the cache has replaced an image', async () => {
  class FakeImage {
    /**
     * At 10 × 10 pixels, the original URL is returned without starting a worker.
     */
    naturalWidth = 10
    naturalHeight = 10
    onload = () => {}
    set src(_: string) {
      // Delayed, because `onload` is assigned only after `src`.
      queueMicrotask(() => this.onload())
    }
  }
  vi.stubGlobal('Image', FakeImage)
  const url = vi.spyOn(fileCache, 'url').mockResolvedValue('blob:one')
  expect(await screenSizedImageUrl('a.jpg')).toBe('blob:one')
  url.mockResolvedValue('blob:two')
  expect(await screenSizedImageUrl('a.jpg')).toBe('blob:two')
})
