import { fileCache } from '../../../platform/files/FileCache'

async function preloadImage(url: string): Promise<void> {
  const image = new Image()
  image.src = await fileCache.url(url)
  await image.decode()
}

/** Loads pictures before they are shown, and so finds out which of them are any good. */
export const NetImagePreload = {
  async checkAndPreload(url: string): Promise<boolean> {
    try {
      await preloadImage(url)
      return true
    } catch {
      return false
    }
  },

  /** Those whose picture loaded, in the given order. */
  async filterAndPreloadList<T>(items: readonly T[], urlOf: (item: T) => string): Promise<T[]> {
    const isGood = await Promise.all(items.map((item) => NetImagePreload.checkAndPreload(urlOf(item))))
    return items.filter((_, index) => isGood[index])
  },
}
