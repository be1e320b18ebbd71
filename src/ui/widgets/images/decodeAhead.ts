import { fileCache } from '../../../platform/files/FileCache'

const limit = 40
const decoded = new Map<string, HTMLImageElement>()

/** Has the browser keep pictures ready that may show soon: they come with the first frame then. */
export async function decodeAhead(urls: Iterable<string>): Promise<void> {
  for (const url of urls) {
    if (decoded.has(url)) continue
    const image = new Image()
    try {
      image.src = await fileCache.url(url)
      await image.decode()
    } catch {
      continue
    }
    decoded.set(url, image)
    if (decoded.size > limit) decoded.delete([...decoded.keys()][0]!)
  }
}
