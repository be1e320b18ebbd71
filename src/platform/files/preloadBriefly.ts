import { fileCache } from './FileCache'

const patience = 2000

/** A new picture is to be on the phone before it shows, unless the line is too slow for that. */
export async function preloadBriefly(address: string): Promise<void> {
  const tooLong = new Promise((resolve) => setTimeout(resolve, patience))
  await Promise.race([fileCache.preload(address), tooLong])
}
