import { withTimeout } from '../withTimeout'
import { fileCache } from './FileCache'

const preloadTimeout = 2000

/** Waits until a new image is cached, so that it appears at once, but not for long on a slow connection. */
export async function preloadImageWithTimeout(url: string): Promise<void> {
  await withTimeout(preloadTimeout, fileCache.preload(url))
}
