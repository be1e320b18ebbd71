import { fileCache } from '../../../platform/files/FileCache'

const keptLimit = 40
/** As long as there is a picture somewhere, the browser needn't decode it again. */
const kept = new Map<string, HTMLImageElement>()

async function load(url: string): Promise<HTMLImageElement> {
  const image = new Image()
  image.src = await fileCache.url(url)
  await image.decode()
  return image
}

/** Loads pictures before they are shown, and so finds out which of them are any good. */
export const NetImagePreload = {
  async checkAndPreload(url: string): Promise<boolean> {
    try {
      await load(url)
      return true
    } catch {
      return false
    }
  },

  /** Small pictures that may show soon: they come with the first frame then. */
  async keepReady(urls: Iterable<string>): Promise<void> {
    for (const url of urls) {
      const image = kept.get(url) ?? (await load(url).catch(() => undefined))
      if (image) kept.set(url, image)
      if (kept.size > keptLimit) kept.delete([...kept.keys()][0]!)
    }
  },

  /** Those whose picture loaded, in the given order. */
  async filterAndPreloadList<T>(items: readonly T[], urlOf: (item: T) => string): Promise<T[]> {
    const isGood = await Promise.all(items.map((item) => NetImagePreload.checkAndPreload(urlOf(item))))
    return items.filter((_, index) => isGood[index])
  },
}
