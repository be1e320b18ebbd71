import { withTimeout } from '../withTimeout'
import { fileCache } from './FileCache'

const preloadTimeout = 2000

/** A new picture is to be on the phone before it shows, unless the line is too slow for that. */
export async function preloadWithTimeout(address: string): Promise<void> {
  await withTimeout(preloadTimeout, fileCache.preload(address))
}
