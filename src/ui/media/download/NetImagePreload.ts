import { fileCache } from '../../../platform/files/FileCache'

async function preloadImage(url: string): Promise<void> {
  const image = new Image()
  image.src = await fileCache.url(url)
  await image.decode()
}

/** Preloads images, which also shows whether they can be loaded at all. */
export const NetImagePreload = {
  async checkAndPreload(url: string): Promise<boolean> {
    try {
      await preloadImage(url)
      return true
    } catch {
      return false
    }
  },

  /** Returns the items whose image could be loaded, in the same order. */
  async filterAndPreloadList<T>(items: readonly T[], urlOf: (item: T) => string): Promise<T[]> {
    const isLoaded = await Promise.all(items.map((item) => NetImagePreload.checkAndPreload(urlOf(item))))
    return items.filter((_, index) => isLoaded[index])
  },
}
