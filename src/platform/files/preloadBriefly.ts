import { within } from '../within'
import { fileCache } from './FileCache'

const patience = 2000

/** A new picture is to be on the phone before it shows, unless the line is too slow for that. */
export async function preloadBriefly(address: string): Promise<void> {
  await within(patience, fileCache.preload(address))
}
