import { afterEach, expect, test, vi } from 'vitest'
import { fileCache } from '../files/FileCache'
import { screenSizedImageUrl } from './screenSizedImageUrl'

afterEach(() => vi.unstubAllGlobals())

test('a picture that the cache has let go of is shown from where it is now', async () => {
  class Picture {
    naturalWidth = 10
    naturalHeight = 10
    onload = () => {}
    set src(_: string) {
      queueMicrotask(() => this.onload())
    }
  }
  vi.stubGlobal('Image', Picture)
  const url = vi.spyOn(fileCache, 'url').mockResolvedValue('blob:one')
  expect(await screenSizedImageUrl('a.jpg')).toBe('blob:one')
  url.mockResolvedValue('blob:two')
  expect(await screenSizedImageUrl('a.jpg')).toBe('blob:two')
})
