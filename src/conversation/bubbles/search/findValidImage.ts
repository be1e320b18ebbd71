import { NetImagePreload } from '../../../ui/media/download/NetImagePreload'

/** So long one picture may keep the next one waiting. */
const patience = 3000

/** The first of the addresses, one after the other, that is a picture. */
export async function findValidImage(
  urls: readonly string[],
  signal: AbortSignal,
  preload = NetImagePreload.checkAndPreload,
): Promise<string | undefined> {
  for (const url of urls) {
    if (signal.aborted) return undefined
    if (!/^https?:\/\//i.test(url)) continue
    const tooLate = new Promise<boolean>((resolve) => setTimeout(resolve, patience, false))
    if (await Promise.race([preload(url), tooLate])) return url
  }
  return undefined
}
